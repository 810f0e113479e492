#pragma once

namespace Tamboro::Synchronization {
// Makes values for those who need new ones later: of nothing, or of one parameter
template<class... T> struct IFactory;
template<> struct IFactory<> { virtual ~IFactory() = default; };
template<class TValue> struct IFactory<TValue> : IFactory<> { virtual TValue Create() = 0; };
template<class TParam1, class TValue> struct IFactory<TParam1, TValue> : IFactory<> { virtual TValue Create(TParam1 param) = 0; };
}

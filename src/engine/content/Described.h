#pragma once
// For headers of classes whose description needs their private members
class Type;
template<class T> struct Of { using Class = T; };          // tells a description its class
#define DESCRIBED(T) friend void DescribeMembers(Of<T>, Type&);

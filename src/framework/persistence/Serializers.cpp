/*
 * Reads typed JSON into a record and, if that fails, logs the text's size and the reason before
 * rethrowing to the caller.
 */
#include "framework/persistence/Serializers.h"
#include "engine/base/Log.h"

namespace Nimbal::Persistence {
void JsonSerializor::Read(const Kind& kind, void* value, const std::string& text)
{
    try { ReadJson(kind, value, text, JsonForm::Typed); }
    catch (const std::exception& e) {
        Log::Error("Deserialization exception : " + std::to_string(text.size()) + " bytes : " + e.what());
        throw;
    }
}
}

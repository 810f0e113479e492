/*
 * Keeps a text widget filled with a localized string by following its reference while the
 * component is active.
 */
#include "family/localization/LocalizeText.h"

namespace Tamboro::Family::Localization {
void LocalizeText::Follow()
{
    // Arguments from the described fields replace those of the reference at every Follow, so
    // UpdateArgument has to clear them or its own would be lost.
    if (!m_FormatArguments.empty()) m_StringReference.arguments = {m_FormatArguments.begin(), m_FormatArguments.end()};
    following = m_StringReference.Follow([this](const std::string& to) { UpdateString(to); });
}
void LocalizeText::SetStringReference(LocalizedString reference)
{
    m_StringReference = std::move(reference);
    // An inactive component only stores the reference; Enabled follows it later.
    if (IsActive()) Follow();
}
void LocalizeText::UpdateArgument(Argument argument)
{
    m_FormatArguments.clear();
    m_StringReference.arguments = {std::move(argument)};
    if (IsActive()) Follow();
}
void LocalizeText::UpdateString(const std::string& to)
{
    if (!text) text = object().Get<TextWidget>();
    if (text) text->text = to;
}
DESCRIBE(LocalizeText, Component) { FIELDS(m_StringReference, m_FormatArguments, text) }
}

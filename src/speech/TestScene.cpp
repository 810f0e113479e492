/*
 * Speaks typed numbers alone, or two of them with an operation and its result. Start ties the
 * widgets to the handlers and then has Prepare make the player, which waits for the content
 * catalog; until then the handlers find it null and leave.
 */
#include "speech/TestScene.h"
#include "engine/base/Format.h"

namespace Nimbal::DorazoZentenceToSpeech::Test {
void TestScene::Start()
{
    if (firstNumber) firstNumber->Ended += [this](const std::string&) { OnSetNumber(*firstNumber); };
    if (secondNumber) secondNumber->Ended += [this](const std::string&) { OnSetNumber2(*secondNumber); };
    if (endsLively) endsLively->Changed += [this](bool) { OnToggleOption(); };
    // The toggle is captured as a copy, since the loop's variable is gone when the event comes.
    for (auto& language : languages) if (language) language->Changed += [this, language](bool on) { if (on) Detach(OnToggle(language->object().Name())); };
    Detach(Prepare());
}
Task<> TestScene::Prepare()
{
    // Has to be first, because the player's constructor loads its config from the content.
    co_await DorazoZenteceToSpeechCatalogLoader::LoadDorazoZentenceToSpeechContentCatalog();
    dorazoZentenceToSpeechPlayer = std::make_shared<DorazoZentenceToSpeechPlayer>(std::make_shared<TestSceneAudioPlayerBridge>());
    co_await OnToggle("fr-BE");
}
Task<> TestScene::OnToggle(std::string culture)
{
    // Held here, so that the player outlives the wait.
    auto player = dorazoZentenceToSpeechPlayer;
    if (!player) co_return;                                // the scene has only just begun
    auto chosen = Culture::Named(culture);
    co_await player->InitializeLanguage(chosen);
}

void TestScene::OnSetNumber(const TextField& field)
{
    if (!ReadNumber(field.Text(), number1)) return;        // emptied, or still being written
    if (dorazoZentenceToSpeechPlayer) dorazoZentenceToSpeechPlayer->PlayNumber(number1, option);
}
void TestScene::OnSetNumber2(const TextField& field)
{
    if (!ReadNumber(field.Text(), number2)) return;
    OnButtonAgain();
}
// Goes on to the next operation if all are to be heard
int TestScene::Result()
{
    // In 64 bits the sum or product can't overflow. 100000 times 100000 is 10000000000, of which
    // the low 32 bits, 1410065408, are returned.
    int64_t a = number1, b = number2, r = a + b;
    if (cycleThroughAllOperations) {
        if (operation == Operation::MINUS) r = a - b;
        if (operation == Operation::MULTIPLIED) r = a * b;
        if (operation == Operation::DIVIDED) r = b == 0 ? 0 : a / b;
        operation = Operation((int(operation) + 1) % 4);
    }
    return int(uint32_t(r));
}
void TestScene::OnButtonAgain()
{
    if (!dorazoZentenceToSpeechPlayer) return;
    Log::Info(Format("Num1= {0}   Num2= {1}", number1, number2));
    // The name is read before Result(), which may already move operation on to the next one.
    std::vector<std::string> words{std::to_string(number1), EnumName(KindOf<Operation>(), int(operation)), std::to_string(number2)};
    words.push_back(std::to_string(Result()));
    // Stops the last sum, so that two don't speak at once.
    dorazoZentenceToSpeechPlayer->AbortSentencePlayback(lastSequenceId);
    lastSequenceId = dorazoZentenceToSpeechPlayer->PlayDorazoZentence(words, option);
}
DESCRIBE(TestScene, Component)
{
    FIELDS(option, number1, number2, cycleThroughAllOperations, operation, firstNumber, secondNumber, languages, endsLively)
    METHOD(OnButtonAgain) METHOD(OnToggleOption)
}
}

#pragma once
#include "engine/widgets/Widget.h"
#include "speech/SpeechPlayer.h"

// The developers' scene for listening to the voices: type numbers, choose a language, hear them alone or in a sum
namespace Nimbal::DorazoZentenceToSpeech::Test {
enum class Operation { PLUS, MINUS, MULTIPLIED, DIVIDED };             // the names are spoken

struct TestSceneAudioPlayerBridge : DorazoZenteceToSpeechSoundMgrBridge {};

class TestScene : public Component {
    DESCRIBED(TestScene)
public:
    DorazoZentenceToSpeech::Option option = Option::WIN;
    int number1 = 123, number2 = 123;
    bool cycleThroughAllOperations = false;
    Operation operation = Operation::PLUS;
    std::shared_ptr<DorazoZentenceToSpeechPlayer> dorazoZentenceToSpeechPlayer;
    int lastSequenceId = 0;

    Ref<TextField> firstNumber, secondNumber;
    std::vector<Ref<Toggle>> languages;                    // each named after its culture
    Ref<Toggle> endsLively;

    void OnSetNumber(const TextField& field);
    void OnSetNumber2(const TextField& field);
    void OnButtonAgain();
    Task<> OnToggle(std::string culture);
    void OnToggleOption() { option = option == Option::WIN ? Option::BASE : Option::WIN; }

    void Start() override;
private:
    Task<> Prepare();
    int Result();
};
}

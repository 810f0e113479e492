/*
 * Declares the maker of rewards: constructing one runs GenerateBk at once, while the static
 * functions need no instance and stand in the tutor's table of steps as what each step begins
 * with.
 */
#pragma once
#include "foundation/records/NumConfig.h"
#include "modes/preschool/rewards/Reward.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// Fills the reward book, and builds what the tutor's steps begin with
class RewardGenerator {
public:
    // The book is kept by reference, so it must outlive the generator; it is bound before
    // GenerateBk runs.
    explicit RewardGenerator(RewardBk& book) : m_RwdBk(book) { GenerateBk(); }
    void RegisterReward(int value, NumType kind, const Reward::Records& rewards);

    static RewardRef RewardTutor_1();
    static RewardRef RewardTutor_3x1();
    static RewardRef RewardTutor_TutoEatingWith2();
    static RewardRef RewardTutor_TutoEatingWith4();
    static RewardRef RewardTutor_7x1();
    static RewardRef RewardTutor_TutoSliceWith2();
    static RewardRef RewardTutor_8x1();
    static RewardRef RewardTutor_TutoSliceWith9();
    static RewardRef RewardTutor_Pipe();
    static RewardRef RewardTutor_FaceRodPipeU();
    static RewardRef RewardTutor_Translator();
    static RewardRef RewardTutor_FaceRodPipeD();
    static RewardRef RewardTutor_FaceRodPipeC();
    static RewardRef RewardTutor_FinalReward();
private:
    void GenerateBk();
    RewardBk& m_RwdBk;
};
}

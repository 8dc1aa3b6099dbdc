// Videos before a game and for rewards. A device without a video service shows none: it counts each as seen at once.
#pragma once
#include "core/main_manager.h"
#include "engine/net/platform.h"

/// What a video pays; 2 and more are the wardrobe item of that number.
enum RewardMode : int { revive = 0, boost = 1 };
constexpr float boostToSpare = 600;  ///< seconds; who has more of it left gets no other

class AdsScript final : public Component {
public:
    int RewardMode = 0;  ///< what the rewarded video being shown pays
    Ref<Main> main;

    void onCreate() override;
    static bool ready(const std::string& placement);  ///< "video", "rewardedVideo"
    void ShowAd();                                    ///< the video before a game
    void ShowRewardedAd(int mode);                    ///< the game is paused until it ends
    void HandleShowResult(Platform::Video result);
    void HandleShowResultReward(Platform::Video result);

private:
    void revivePlayer();
    bool unlock(int item);
};

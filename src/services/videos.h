// Videos shown before a game and for rewards. On a device without a video service, each counts as seen at once.
#pragma once
#include "core/main_manager.h"
#include "engine/net/platform.h"

/// The reward of a video. Values from 2 on are numbers of items in the wardrobe.
enum RewardMode : int { revive = 0, boost = 1 };
constexpr float boostToSpare = 600;  ///< seconds; a player with more boost left gets no other

class AdsScript final : public Component {
public:
    int RewardMode = 0;  ///< the reward of the video being shown
    Ref<Main> main;

    void onCreate() override;
    static bool ready(const std::string& placement);  ///< `placement` is "video" or "rewardedVideo"
    void ShowAd();                                    ///< shows the video before a game
    void ShowRewardedAd(int mode);                    ///< shows a video for a reward; the game is paused until it ends
    void HandleShowResult(Platform::Video result);
    void HandleShowResultReward(Platform::Video result);

private:
    void revivePlayer();
    bool unlock(int item);
};

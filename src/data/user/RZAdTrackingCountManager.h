#pragma once

// What new players do is counted for the attribution service and the analytics.
enum AD_TRACKING_COUNT_TYPE : int {
    AD_TRACKING_RARE_GACHA = 0,
    AD_TRACKING_REINFORCE = 1,
    AD_TRACKING_LEVEL = 2,  // the highest rank, no sum
    AD_TRACKING_PLAY_QUEST = 3,
};

// Each count tells its event once, when it reaches a certain number within the account's first
// week. The tutorial doesn't count.
class RZAdTrackingCountManager {
public:
    static void addCountAndCheckAchievement(AD_TRACKING_COUNT_TYPE type, int add);
    static void checkAchievement(AD_TRACKING_COUNT_TYPE type, int value);
};

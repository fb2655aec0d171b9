#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The switches and limits that come with the resources, in app_config.json. Loaded at the first
// question; refresh() it after a download and dispose() of it at logout.
class RZAppConfig {
public:
    static const RZAppConfig& getInstance();
    // Keeps its values while there is no file, or none that can be read.
    static void refresh();
    static void dispose();

    int serialCodeInputMode = 0;
    bool enableQuestWithoutFriend = false;
    bool tutorialScreenShift = false;
    bool enableMat = true;
    bool enableFacebook = true;
    bool enableQuestSkillKnockbackEffectSub = true;
    bool enablePrizeExchange = true;
    bool enableTobbleErrand = true;
    bool enableCri = false;
    int recommendedRankOfColosseum = 0;
    std::vector<int64_t> reprintColosseumDayOfWeek;
    int userRankForSpecialErrand = 0;
    int supportCharacterUserRankBorder = 0;
    bool enableEffectPencil = true;
    bool enableOptionSkillMovieOnceADay = true;
    bool enableOptionMovieActionSkillMovieOnceADay = true;
    std::vector<int64_t> disableMultiLogTypeList;
    int labelMinValue = 100;
    float mapGameFriendTimeCoefficient = 0;
    float questFriendTimeCoefficient = 0;
    float rookieUserRankBorder = 0;
    int maxBulkReceiveGift = 20;

private:
    void load();
    void read(const std::string& json);
    void clearOptionsThatAreOff() const;
};

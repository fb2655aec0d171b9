/*
 * Shares the result of a run as words and a picture. shareRun picks the message by event and
 * difficulty and fills in its placeholders, then savePicture lays out a page, renders it off
 * screen and writes it to a file. Whether that worked decides if the share window opens with the
 * picture or with the words alone. addRunCombo draws the digits of the combo on that page, or on
 * another node that a caller gives it.
 */
#include "scenes/rungame/RunShare.h"

#include <algorithm>

#include "data/rungame/RunPlay.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "db/models/master/rungame/MstRunGameShareMessageModel.h"
#include "engine/ColorLayer.h"
#include "engine/FileUtils.h"
#include "engine/RenderTexture.h"
#include "engine/Sprite.h"
#include "framework/core/Directory.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "framework/platform/RZShare.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/social/InvitationLink.h"

namespace {

constexpr const char* kFolder = "cache";
constexpr const char* kPicture = "cache/rungame_result_screen_shot.png";

// The page is never added to a scene; it is drawn once, straight into a texture. Gives false if
// the texture cannot be made or the file cannot be saved.
bool savePicture(const std::string& ground, const RunResult& result) {
    constexpr engine::Size kSize{1200, 800};
    engine::ColorLayer* const page = engine::ColorLayer::create({255, 255, 255, 255}, kSize);
    engine::Sprite* const picture = addPicture(*page, ground, {}, 0);
    picture->setAnchorPoint({0, 0});
    picture->setScale(2);
    const UserDataObject player = UserDataManager::getInstance().createUserData();
    RZLabelTTF* const name =
        RZLabelTTF::createNormalFont(player.getUserName(), FontCodes::FONT_PATTERN_21);
    name->setScale(1.5f);
    name->setPosition({312, 530});
    page->addChild(name, 1);
    constexpr float kTitleWidth = 490;
    RZLabelTTF* const title =
        RZLabelTTF::createNormalFont(player.getTitle(), FontCodes::FONT_PATTERN_10);
    // Enlarges a short title towards 490 wide, by 2.5 at most: a width of 245 gives 2, a width of
    // 100 gives 2.5, and 700 stays at 1. The inner max keeps an empty title from dividing by zero.
    title->setScale(
        std::clamp(kTitleWidth / std::max(title->getContentSize().width, 1.0f), 1.0f, 2.5f));
    title->setPosition({312, 588});
    page->addChild(title, 1);
    RZCompactLabelAtlas* const score = RZCompactLabelAtlas::create(
        std::to_string(result.score), {.file = "font_number_rungame_result_9_12.png",
                                       .cellWidth = 24,
                                       .cellHeight = 33,
                                       .standardWidth = 24,
                                       .firstCharacter = '0'});
    score->setAnchorPoint({0.5f, 0.5f});
    score->setScale(2);
    score->setPosition({312, 400});
    page->addChild(score, 1);
    addRunCombo(*page, result.combo, {330, 282}, 36, 1.4f);
    engine::RenderTexture* const texture = engine::RenderTexture::create(kSize.width, kSize.height);
    if (!texture) {
        return false;
    }
    texture->begin();
    page->visit();
    texture->end();
    // The folder has to be there before the picture is written into it.
    lussetBase::IO::Directory::getIMP()->createDirectory(engine::FileUtils::getWritablePath() +
                                                         kFolder);
    return texture->saveToFile(kPicture);
}

}  // namespace

void addRunCombo(engine::Node& parent, int combo, const engine::Point& place, float step,
                 float scale) {
    constexpr int kMost = 1000;
    // From 1000 on the zeros in front are kept: 45 gives "45", but 1005 gives "005".
    const std::string digits =
        combo < kMost ? std::to_string(combo) : formatText("%03d", combo % kMost);
    // place.x is where the first of three digits stands, and fewer digits move in by half a step
    // each. With 330 and a step of 36, three stand at 330, 366 and 402, two at 348 and 384, one at
    // 366.
    float x = place.x + step * (3 - static_cast<float>(digits.size())) / 2;
    for (const char digit : digits) {
        addPicture(parent, formatText("minigame_combo_%02d.png", digit - '0'), {x, place.y}, 2)
            ->setScale(scale);
        x += step;
    }
}

void shareRun(const RunResult& result, const std::string& invitation) {
    const int64_t group =
        MstRunGameEventModel::getShareMessageGroup(RunPlay::getInstance().eventId);
    const auto message =
        MstRunGameShareMessageModel::loadShareMessageModel(group, result.difficulty);
    // Without a message for this event and difficulty no window opens at all.
    if (!message) {
        return;
    }
    std::string words = message->message;
    UtilityForKorvel::strReplace(words, "{score}", std::to_string(result.score));
    UtilityForKorvel::strReplace(words, "{combo}", std::to_string(result.combo));
    UtilityForKorvel::strReplace(
        words, "{url}",
        invitation.empty() ? KorvelCommon::m_strategy_guide_url : createInvitationLink(invitation));
    if (savePicture(message->imageFileName, result)) {
        RZShare::getInstance()->openShareWindowWithImage(
            words.c_str(), "", (engine::FileUtils::getWritablePath() + kPicture).c_str());
    } else {
        RZShare::getInstance()->openShareWindow(words.c_str(), "");
    }
}

#include "scenes/rungame/RunShare.h"

#include "data/rungame/RunPlay.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/rungame/MstRunGameEventModel.h"
#include "db/models/master/rungame/MstRunGameShareMessageModel.h"
#include "engine/ColorLayer.h"
#include "engine/FileUtils.h"
#include "engine/RenderTexture.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "framework/platform/RZShare.h"
#include "text/rungame.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/social/InvitationLink.h"

namespace {

constexpr const char* kPicture = "cache/rungame_result_screen_shot.png";

bool savePicture(const std::string& ground, const RunResult& result) {
    constexpr engine::Size kSize{1200, 800};
    constexpr float kScoreScale = 2;
    engine::ColorLayer* const page =
        engine::ColorLayer::create({255, 255, 255, 255}, kSize);
    engine::Sprite* const picture = addPicture(*page, ground, {}, 0);
    picture->setAnchorPoint({0, 0});
    picture->setScale(2);
    RZLabelTTF* const name =
        RZLabelTTF::createNormalFont(UserDataManager::getInstance().createUserData().getUserName(),
                                     FontCodes::FONT_PATTERN_7);
    name->setScale(1.5f);
    name->setPosition({312, 530});
    page->addChild(name, 1);
    RZLabelTTF* const score =
        RZLabelTTF::createNormalFont(std::to_string(result.score), FontCodes::FONT_PATTERN_7);
    score->setScale(kScoreScale);
    score->setPosition({312, 400});
    page->addChild(score, 1);
    addRunCombo(*page, result.combo, {330, 282}, 36, 1.4f);
    engine::RenderTexture* const texture =
        engine::RenderTexture::create(kSize.width, kSize.height);
    if (!texture) {
        return false;
    }
    texture->begin();
    page->visit();
    texture->end();
    return texture->saveToFile(kPicture);
}

}  // namespace

void addRunCombo(engine::Node& parent, int combo, const engine::Point& place, float step,
                 float scale) {
    constexpr int kMost = 1000;
    const std::string digits = std::to_string(combo % kMost);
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
    if (!message) {
        return;
    }
    std::string words = message->message;
    UtilityForKorvel::strReplace(words, "{score}", std::to_string(result.score));
    UtilityForKorvel::strReplace(words, "{combo}", std::to_string(result.combo));
    UtilityForKorvel::strReplace(words, "{url}",
               invitation.empty() ? rzresource::rungame::RESULT_SHARE_OFFICIAL_URL.get()
                                  : createInvitationLink(invitation));
    if (savePicture(message->imageFileName, result)) {
        RZShare::getInstance()->openShareWindowWithImage(
            words.c_str(), "", (engine::FileUtils::getWritablePath() + kPicture).c_str());
    } else {
        RZShare::getInstance()->openShareWindow(words.c_str(), "");
    }
}

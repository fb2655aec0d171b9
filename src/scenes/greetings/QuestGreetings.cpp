/*
 * Tells of the area or challenge that was just won, with its gifts, what it opened, its
 * achievements and its voice. All of it is read from the finish reply in QuestResultParameter,
 * which the greetings share and don't empty, so forgetQuest() has to come after them. Popups keep
 * the queue waiting through a hold, while achievements and the voice let it go on at once.
 */
#include "scenes/greetings/QuestGreetings.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "db/models/PhoneNote.h"
#include "db/models/Rows.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/user/UserAreaClearPlayService.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/PlayGameService.h"
#include "litesql/Transaction.h"
#include "scenes/greetings/Greetings.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "sound/SoundManager.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/RZNormalScene.h"

using namespace QuestResult;

namespace {

// The first island, whose story already ends with the words that would be spoken here.
constexpr int kAreaWithoutVoice = 5;

const FinishReply& result() {
    return QuestResultParameter::getInstance().result();
}

int areaId() {
    return QuestResultParameter::getInstance().quest().areaId;
}

// Empty when the table has no row for the area, so callers have to check or rely on a condition
// that did.
std::optional<MstAreaModel> findArea() {
    return findRows<MstAreaModel>(MstAreaModel::AreaId == areaId()).first();
}

bool isPhoneAchievement(const Bonus& gift) {
    return gift.kind == REWARD_PHONE_ACHIEVEMENT;
}

// In which order gifts of the kinds come: jewels, characters, sets, ships, the rest.
int orderOf(const Bonus& gift) {
    // The place in this list is the rank: a jewel gives 0 and a ship 5. For a kind that isn't
    // listed, find() returns the end, which gives 6 and puts it last.
    static constexpr REWARD_KIND kOrder[] = {REWARD_JEWEL,          REWARD_CHARACTER,
                                             REWARD_CHARACTERS,     REWARD_CHARACTER_SET,
                                             REWARD_CHARACTERS_SET, REWARD_SHIP};
    return static_cast<int>(std::ranges::find(kOrder, gift.kind) - kOrder);
}

void show(Greetings& queue, std::vector<Bonus> gifts, const char* banner) {
    // Sorts the function's own copy, so the reply keeps its order. Gifts of equal rank stay as
    // they came: a ship, jewel A and jewel B become jewel A, jewel B and the ship.
    std::ranges::stable_sort(gifts, {}, orderOf);
    const std::string area = QuestResultParameter::getInstance().getAreaName();
    // The area's name is copied into the function, which the layer may call after this one has
    // returned. Without a banner the content keeps the look that its kind of gift gives it.
    const auto look = [area, banner](const Bonus& gift) {
        RewardPopupContent content = RewardPopupContent::of(Reward(gift));
        content.areaName = area;
        if (banner) {
            content.banner = banner;
            content.titleAnimation = "worldmap_reward_logo_dawnmarch_anim.ssd";
        }
        return content;
    };
    GiftsLayer::showAs(queue.getScreen(), gifts, look, queue.hold());
    QuestResultParameter::getInstance().letGo(gifts);  // the popups hold them back by now
}

}  // namespace

bool hasAreaGifts() {
    return !result().areaClearRewards.empty();
}

void showAreaGifts(Greetings& queue) {
    show(queue, result().areaClearRewards, nullptr);
}

bool hasChallengeGifts() {
    return !result().challengeClearBonuses.empty();
}

void showChallengeGifts(Greetings& queue) {
    show(queue, result().challengeClearBonuses, "worldmap_reward_challenge_clear_logo.png");
}

bool hasClearedArea() {
    return result().isAreaInitialClear;
}

bool hasOpenedChallenges() {
    return hasClearedArea() && QuestDataManager::isOpenChallengeQuest(areaId());
}

void tellOfChallenges(Greetings& queue) {
    const std::string area = QuestResultParameter::getInstance().getAreaName();
    GiftsLayer::announce(queue.getScreen(), RewardPopupContent::challengeQuest(area), queue.hold());
}

bool hasDiscoveredArea() {
    // The area is looked up only after a first clear. One that has a discovery image is left out
    // as well, since the image number must be 0.
    const auto area = hasClearedArea() ? findArea() : std::nullopt;
    // A voyage's result has told of the next area already.
    return area && area->discoveryImage == 0 &&
           area->areaType != MstAreaModel::getAreaTypeString(WorldMap::VOYAGE);
}

void tellOfNextArea(Greetings& queue) {
    // Read without a check below, so hasDiscoveredArea() must have said yes.
    const auto area = findArea();
    const std::vector<std::string> lines{area->discoveryText, area->discoveryTextSub};
    GiftsLayer::announce(queue.getScreen(), RewardPopupContent::nextArea({}, "", lines),
                         queue.hold());
}

bool hasPhoneAchievement() {
    return std::ranges::any_of(result().areaClearRewards, isPhoneAchievement);
}

void unlockPhoneAchievements(Greetings&) {
    const auto area = findArea();
    for (const Bonus& gift : result().areaClearRewards) {
        if (!isPhoneAchievement(gift)) {
            continue;
        }
        const std::string id = ServerObject(gift.json).text("unlock_id");
        // Without a sign-in nothing is unlocked on the service, but the row below is written in
        // both cases, so the id isn't lost.
        if (lussetBase::PlayGameService::IsSignedIn()) {
            lussetBase::PlayGameService::UnlockAchievement(id.c_str());
        }
        korveldb::UserAreaClearPlayService row;
        // A missing area doesn't stop the note; its map type is then -1.
        row.mapTypeId = area ? area->mapTypeId.value() : -1;
        row.areaId = areaId();
        row.unlockId = id;
        keepNote([&row] { row.update(); });
    }
}

void playAreaVoice(Greetings&) {
    const auto area = findArea();
    // Voice ids start at 1, and lower ones mean silence. The number is padded to two digits: 3
    // plays korvel_voice_r03.ogg, 12 plays korvel_voice_r12.ogg.
    if (area && areaId() != kAreaWithoutVoice && area->discoveryVoiceId >= 1) {
        SoundManager::playVOICE(
            formatText("korvel_voice_r%02d.ogg", area->discoveryVoiceId.value()));
    }
}

bool hasToldOfQuest() {
    return result().hasNewsOfArea();
}

// Has to follow all the greetings above, as they read the reply that is settled here.
void forgetQuest(Greetings&) {
    QuestResultParameter::getInstance().settle();
}

/*
 * Takes an opened quest to the point where its battle can run, as a chain of callbacks on one
 * object. begin() passes through a partner search if two play, the start request, a check of the
 * reply, the download, the loading and the execute request. resume() joins at the download and
 * leaves before the execute request. Whatever way it goes, end() lifts the overlay and gives the
 * refusal, or nothing, to m_done. The QuestData is shared by reference and filled on the way, so
 * the ids to fetch can be worked out only after the reply has been read.
 */
#include "scenes/quest/QuestStart.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "battle/data/QuestData.h"
#include "data/quest/QuestDataManager.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "scenes/quest/CoopMatching.h"
#include "scenes/quest/QuestCommunicationLayer.h"
#include "scenes/quest/StartRequests.h"
#include "text/quest.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/WatchedDownload.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/scene/RZSceneBase.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// loaded() hands the list over as a range, so a further animation needs only another entry here.
constexpr const char* kOfFirstBlows[]{
    "gion_timing_good.ssd",
    "gion_timing_great.ssd",
    "gion_timing_perfect.ssd",
    "effect_tap_normal.ssd",
    "effect_tap_good.ssd",
    "effect_tap_great.ssd",
    "effect_tap_perfect.ssd",
    "effect_tap_final.ssd",
    "effect_tap_final_start.ssd",
    "combo_cloud_low_start.ssd",
    "combo_cloud_low_end.ssd",
    "chain_miss.ssd",
    "rate_good.ssd",
    "rate_great.ssd",
    "rate_perfect.ssd",
    "rate_particle.ssd",
    "special_attack_gage.ssd",
    "special_attack_bg.ssd",
    "slot_consum.ssd",
    "chance_slot.ssd",
};

// Whoever can appear in the quest, in whatever form.
std::vector<const CharacterRecord*> recordsOf(const QuestData& quest) {
    // The pointers lead into the quest's own vectors and hold only until one of those changes. The
    // callers below take the ids out at once and keep no pointer.
    std::vector<const CharacterRecord*> records;
    const auto add = [&records](const std::vector<CharacterRecord>& more) {
        for (const CharacterRecord& record : more) {
            if (!record.isUnread) {
                records.push_back(&record);
            }
        }
    };
    for (const Deck* deck : {&quest.allyDeck, &quest.multiBattleData.partnerDeck}) {
        for (const auto* list : {&deck->members, &deck->supportCharacters, &deck->subStatuses,
                                 &deck->combinationStatuses, &deck->childCharacters}) {
            add(*list);
        }
    }
    for (const Wave& wave : quest.waves) {
        add(wave.characters);
        add(wave.subStatuses);
    }
    add(quest.enemyHelpers.characters);
    add(quest.enemyHelpers.subStatuses);
    return records;
}

// A set, because one character can stand in several decks and waves; its id is then fetched and
// loaded once.
std::set<int64_t> charactersOf(const QuestData& quest) {
    std::set<int64_t> ids;
    for (const CharacterRecord* record : recordsOf(quest)) {
        ids.insert(record->characterId);
    }
    // A raid's supporters are only seen in cut-ins.
    for (const SupportBuff* const buff : std::initializer_list<const SupportBuff*>{
             &quest.vinclaSupportEffect, &quest.allianceSupportEffect}) {
        // An id of 0 or less names nobody, and a supporter without effects is left out as well.
        if (!buff->effects.empty() && buff->characterId > 0) {
            ids.insert(buff->characterId);
        }
    }
    return ids;
}

std::set<int64_t> skillEffectsOf(const QuestData& quest) {
    std::set<int64_t> ids;
    for (const CharacterRecord* record : recordsOf(quest)) {
        // A record can use the skill effect of another character: characterId 12 with
        // skillSsdCharacterId 30 gives 30, with skillSsdCharacterId 0 it gives 12.
        ids.insert(record->skillSsdCharacterId > 0 ? record->skillSsdCharacterId
                                                   : record->characterId);
    }
    return ids;
}

// There is somebody to fight, and somebody who can.
bool isPlayable(const QuestData& quest) {
    // Unread allies and those without health don't count, so a deck made only of them is turned
    // away like a quest without waves. Only started() asks this; a resumed quest goes by without
    // it.
    return !quest.waves.empty() &&
           std::ranges::any_of(quest.allyDeck.members, [](const CharacterRecord& ally) {
               return !ally.isUnread && ally.health > 0;
           });
}

}  // namespace

// Scene and quest are kept as references, so both must outlive this object.
QuestStart::QuestStart(RZSceneBase& scene, QuestData& quest, Done done)
    : m_scene(scene), m_quest(quest), m_done(std::move(done)) {}

// Defined here because the header only declares CoopMatching, and the unique_ptr needs the
// complete type to delete it.
QuestStart::~QuestStart() = default;

// The quest must be filled already, as nothing here asks the server for it. The flag is set before
// download(), because loaded() reads it to leave out the execute request.
void QuestStart::resume() {
    QuestCommunicationLayer::overwrapLayer(&m_scene);
    m_isResumed = true;
    download();
}

void QuestStart::begin() {
    QuestCommunicationLayer::overwrapLayer(&m_scene);
    using Condition = MstQuestConditionModel;
    // Looked up by quest id, so questId must be set before begin() is called.
    m_quest.hasQuestConditionType4 =
        Condition::hasCondition(m_quest.questId, Condition::CONDITION_TYPE_DISABLE_LEADER_SKILL);
    if (!m_quest.isMultiBattle()) {
        ask();
        return;
    }
    // Held as a member because the search goes on over many frames: poll() drives it and goBack()
    // can reach it. A refusal ends everything before a start request is sent.
    m_matching = std::make_unique<CoopMatching>(
        m_scene, m_quest,
        [this](std::optional<BattleEnd> refusal) { refusal ? end(refusal) : ask(); });
    m_matching->begin();
}

void QuestStart::ask() {
    // The reply is read straight into the shared quest; started() relies on that having happened.
    const auto read = [&quest = m_quest](const JsonTree& reply) { quest.read(reply); };
    startQuest(RZCommunicationLayer::agent(), m_quest, read,
               whileAlive(this, [this](RZHttpAgent&, std::optional<BattleEnd> refusal) {
                   refusal ? end(refusal) : started();
               }));
}

void QuestStart::started() {
    // A start that the server accepted can still bring nothing to fight with, so this comes before
    // anything is downloaded.
    if (!isPlayable(m_quest)) {
        refuse();
        return;
    }
    const QuestInfo info = QuestDataManager::getQuestInfo(m_quest.areaId, m_quest.questId);
    m_quest.clearCount = info.clearCount;
    m_quest.loadFellowRanks();
    download();
}

// The overlay stays under the popup until the player taps OK; only then does end() lift it and
// report NotBegun.
void QuestStart::refuse() {
    RequestPopup popup;
    popup.kind = RequestPopup::Kind::UnexpectedError;
    popup.buttons = POPUP_BUTTON_OK;
    RZCommunicationLayer::getInstance(&m_scene)->showPopup(
        popup, [this](POPUP_BUTTON_TYPE) { end(BattleEnd::NotBegun); });
}

void QuestStart::download() {
    // An interrupted battle is kept without its title.
    m_quest.title = QuestDataManager::getQuestInfo(m_quest.areaId, m_quest.questId).questTitle;
    // The ids come from the same functions that load() uses, so that what is loaded has been
    // fetched before. A change to one selection has to be made in the other too.
    RZCommunicationLayer::getInstance(&m_scene)->addChild(WatchedDownload::create(
        {.selection = {.type = RESOURCE_QUEST,
                       .questCharacterIds = charactersOf(m_quest),
                       .questSkillIds = skillEffectsOf(m_quest),
                       .questMapPrefixes = {QuestDataManager::getQuestMapPrefix(m_quest.questId)}},
         .isMultiThread = true},
        {.started =
             [this](int64_t size) {
                 // Kept in a member because the popup is built anew after an interruption, when no
                 // size is handed in.
                 m_downloadSize = size;
                 showProgress();
             },
         .progressed =
             [this](int percentage, int) {
                 m_percent = percentage;
                 if (m_progress) {
                     m_progress->setProgressPercentage(static_cast<float>(percentage));
                 }
             },
         // The question whether to try again takes its place.
         .interrupted = [this] { hideProgress(); },
         .resumed = [this] { showProgress(); },
         .finished =
             [this] {
                 hideProgress();
                 load();
             }}));
}

// A battle alone and a resumed one have no search, so the answer is false and the key stays with
// the caller.
bool QuestStart::goBack() {
    return m_matching && m_matching->goBack();
}

void QuestStart::poll() {
    if (m_matching) {
        m_matching->poll();
    }
}

void QuestStart::showProgress() {
    // A download that has failed begins anew.
    if (m_progress) {
        // A popup that is already up stays, so a second one isn't laid over it.
        return;
    }
    m_progress = RZLoadingPopup::createForQuestDownload(
        rzresource::quest::DOWNLOAD_TIPS_TITLE.get(),
        rzresource::quest::DOWNLOAD_TIPS_DESCRIPTION.get(), m_downloadSize);
    // If the download was interrupted at 40 percent, the new popup starts at 40 and not at 0.
    m_progress->setProgressPercentage(static_cast<float>(m_percent));
    m_progress->setPosition(UtilityForKorvel::getGameWindowCenter());
    RZCommunicationLayer::getInstance(&m_scene)->addChild(m_progress);
    UIAnimation::showPopup(m_progress);
}

void QuestStart::hideProgress() {
    if (m_progress) {
        // The member is cleared before the node goes, so a later progress report or a second call
        // finds null and does nothing.
        std::exchange(m_progress, nullptr)->removeFromParent();
    }
}

void QuestStart::load() {
    for (const int64_t id : charactersOf(m_quest)) {
        m_resources.add(RESOURCE_CHARACTERS, id);
    }
    for (const int64_t id : skillEffectsOf(m_quest)) {
        m_resources.add(RESOURCE_CHARACTER_SKILL, id);
    }
    // A quest without a map prefix adds no map to what is loaded.
    if (const std::string prefix = QuestDataManager::getQuestMapPrefix(m_quest.questId);
        !prefix.empty()) {
        m_resources.addQuestMap(prefix);
    }
    m_resources.load({this, &QuestStart::loaded});
}

void QuestStart::loaded() {
    m_animations.load({std::begin(kOfFirstBlows), std::end(kOfFirstBlows)}, true);
    // The server knows already that this battle has begun.
    if (m_isResumed) {
        end({});
        return;
    }
    // Sent only when everything is fetched and loaded, because from here on the quest counts as
    // begun on the server.
    executeQuest(RZCommunicationLayer::agent(), m_quest,
                 AsyncCallback(FastDelegate2<RZHttpAgent&, int>(this, &QuestStart::executed)));
}

void QuestStart::executed(RZHttpAgent&, int result) {
    // executeQuest() gives a failure only when the server refused; a damaged reply arrives here as
    // success.
    end(result == ASYNC_RESULT_SUCCESS ? std::nullopt : std::optional(BattleEnd::NotBegun));
}

// An empty refusal means that the battle can begin. The overlay goes first, so the receiver of
// m_done finds the scene uncovered.
void QuestStart::end(std::optional<BattleEnd> refusal) {
    RZCommunicationLayer::unoverwrapLayer(&m_scene);
    m_done(refusal);
}

}  // namespace Quest

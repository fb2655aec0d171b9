/*
 * Leads a chosen quest through the checks before a battle, and separately on to the next scene. A
 * check stores the quest and its outcomes, then each step calls the next: help on a lent crew,
 * keys, time limit, stamina. A step that needs an answer leaves a popup whose buttons resume the
 * chain or cancel it. Those popups hold this object, so it must outlive them, and a new check
 * replaces the quest that they work on. Leaving repeats none of these checks.
 */
#include "scenes/map/QuestDeparture.h"

#include "data/deck/DeckManager.h"
#include "data/deck/TrialDecks.h"
#include "data/quest/QuestDataManager.h"
#include "data/user/UserStaminaChecker.h"
#include "db/models/master/event/MstEventScheduleModel.h"
#include "db/models/master/quest/MstTrialDeckModel.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/CrewSelectionScene.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/quest/QuestKind.h"
#include "text/areamap.h"
#include "text/common.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/stamina/StaminaOffer.h"

namespace text = rzresource::areamap;

RZSceneBase* QuestDeparture::createFullBox(const Quest::QuestChoice& choice) {
    // The choice is copied, since the way back is used after this call has returned.
    const auto comeBack = [choice] {
        return Quest::kindOf(choice.areaId)
            .createNext({.quest = choice, .way = Quest::BattleEnd::NotBegun});
    };
    return ::createFullBox({BoxRules::quest, comeBack});
}

// Empty both when no deck is lent and when the lent deck brings no friend.
std::optional<FriendData> QuestDeparture::getLentHelper() {
    const TrialDeck* const lent = DeckManager::getInstance().getTrialDeckData();
    if (!lent || !lent->friendCharacter) {
        return std::nullopt;
    }
    FriendData helper;
    helper.kind = FriendData::Kind::Adventurer;
    helper.leader = lent->friendCharacter;
    helper.nickname = rzresource::common::HELPER_USERNAME;
    helper.title = rzresource::common::HELPER_TITLE;
    helper.level = 1;
    return helper;
}

void QuestDeparture::check(const QuestInfo& quest, Outcomes outcomes) {
    m_quest = quest;
    m_outcomes = std::move(outcomes);
    if (MstTrialDeckModel::isTrialQuest(quest.questId) &&
        !UserConditionModel::isShowedTrialDeckHelpFlag()) {
        explainLentCrew();
    } else {
        checkKeys();
    }
}

bool QuestDeparture::leave(Quest::QuestChoice choice) {
    if (!MstTrialDeckModel::isTrialQuest(choice.questId)) {
        return m_screen.replaceScene(new SelectHelperScene(std::move(choice)));
    }
    // Must come before getLentHelper below, which reads the lent deck from the manager. The choice
    // is also read here before it is moved away.
    DeckManager::getInstance().setTrialDecks(
        createTrialDecks(choice.questId, choice.isMultiBattle()));
    choice.isDeckLent = true;
    return m_screen.replaceScene(new CrewSelectionScene(std::move(choice), getLentHelper()));
}

void QuestDeparture::explainLentCrew() {
    constexpr int kHeight = 230;
    showHelpPictures(m_screen, {"help_trialdeck_01.png"}, kHeight, [this] {
        // Noted before the checks go on, so cancelling at a later step does not bring the help
        // back.
        UserConditionModel::updateShowedTrialDeckHelpFlag(true);
        checkKeys();
    });
}

void QuestDeparture::checkKeys() {
    if (QuestDataManager::hasKeysFor(m_quest)) {
        checkTimeLimit();
    } else {
        // Too few keys end the chain: closing the notice cancels, and no later step runs.
        m_screen.popups().showNotice(text::ADVENTURE_KEY_NOT_ENOUGH_POPUP_LABEL_3,
                                     m_outcomes.cancelled);
    }
}

// The first visit to some events begins the time that the player has for them.
void QuestDeparture::checkTimeLimit() {
    if (!m_quest.conditionQuest ||
        !MstEventScheduleModel::isNeedTimeLimitPopup(m_quest.eventScheduleId)) {
        checkStamina();
        return;
    }
    // Whole hours, rounded down: a limit of 90 minutes is shown as 1.
    const int limit = MstEventScheduleModel::getTimeLimitToMinutes(m_quest.eventScheduleId) / 60;
    m_screen.popups().show(
        {.rows = {formatText(text::TIMELIMIT_KAME_TEXT_1.get(), limit),
                  PopupRow::left(formatText(text::TIMELIMIT_KAME_TEXT_2.get(), limit, limit),
                                 FontCodes::FONT_PATTERN_10)},
         .buttons = {Popup::yes([this] { checkStamina(); }), Popup::no(m_outcomes.cancelled)}});
}

// Also runs again after a recovery. The cost is then read anew, and if the stamina still falls
// short the offer returns, until there is enough or the player cancels. Only this step reports
// that the quest is ready.
void QuestDeparture::checkStamina() {
    const int needed = QuestDataManager::getStaminaOfNextPlay(m_quest);
    if (UserStaminaChecker().check(needed)) {
        m_outcomes.ready();
        return;
    }
    StaminaOffer::show(
        m_screen, *m_screen.getCommonMenu(), needed,
        {.recovered = [this] { checkStamina(); }, .cancelled = m_outcomes.cancelled});
}

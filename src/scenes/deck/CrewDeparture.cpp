/*
 * Leads from the chosen crew into the battle by a chain of steps, each of which starts the next:
 * rate, stamina, conditions, store review, saving, news, stories and battle. begin() stores the
 * crew and the rate in m_choice, from which the later steps and the battle take them. Many steps
 * wait for the player or the server with callbacks that hold "this", so the object, its screen and
 * its terms must outlive the chain. A refusal or a failed request ends it through
 * m_outcomes.cancelled, except for the review, after which it goes on in any case.
 */
#include "scenes/deck/CrewDeparture.h"

#include "data/quest/QuestDataManager.h"
#include "data/social/ImportantNewsCheck.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserStaminaChecker.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/RZSecret.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/AppBridge.h"
#include "framework/platform/LTStoreReview.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/story/AdvLayer.h"
#include "sound/SoundManager.h"
#include "text/deck_select.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/stamina/StaminaOffer.h"

namespace text = rzresource::deck_select;
using Condition = MstQuestConditionModel;
using lussetBase::payment::LTStoreReview;

namespace {

// No warning is needed if the quest only ends after so many turns, or only costs less until a first
// clear that the player has already.
bool needsWarning(const QuestInfo& quest) {
    const auto conditions = Condition::getConditionData(quest.questId);
    bool isWorthTelling = false;
    bool isForcedEnd = false;
    for (const Condition& condition : conditions) {
        if (condition.conditionType == Condition::CONDITION_TYPE_REDUCE_STAMINA_FIRST_CLEAR) {
            // This condition counts only while there is still a first clear to come and a price
            // that can be reduced.
            isWorthTelling |= !quest.isClear() && quest.getStamina() != 0;
        } else {
            isWorthTelling = true;
        }
        if (condition.conditionType == Condition::CONDITION_TYPE_TURN_LIMIT) {
            const JsonTree tree(condition.effectsJson);
            isForcedEnd |= ServerObject(tree).integer("force_gameover") == 1;
        }
    }
    // A turn limit alone with force_gameover 1 gives true && (false || 1 > 1), so there is no
    // warning. With a second condition the size is 2 and the player is warned. A quest without
    // conditions fails at the first part.
    return isWorthTelling && (!isForcedEnd || conditions.size() > 1);
}

}  // namespace

CrewDeparture::CrewDeparture(RZNormalScene& screen, Quest::QuestChoice choice,
                             const QuestTerms& terms, Outcomes outcomes)
    : m_screen(screen),
      m_choice(std::move(choice)),
      m_terms(terms),
      m_outcomes(std::move(outcomes)) {}

bool CrewDeparture::isFree() const {
    // A quest whose normal price is 0 doesn't count as free here; it has to have a price that the
    // next play is spared.
    return m_terms.quest.getStamina() > 0 &&
           QuestDataManager::getStaminaOfNextPlay(m_terms.quest) == 0;
}

bool CrewDeparture::isFreeAndDouble() const {
    return isFree() && m_terms.quest.increasedStaminaAvailable;
}

// Board game and raid offer two or three times as much also while the quest is free.
bool CrewDeparture::hasRates() const {
    // Elsewhere a free quest offers no choice, because begin() raises its rate to 2 by itself.
    return m_terms.quest.increasedStaminaAvailable &&
           (!isFree() || MstAreaModel::isMapGameQuest(m_choice.areaId) ||
            MstAreaModel::isVinclaBattle(m_choice.areaId));
}

void CrewDeparture::begin(size_t crew, int rate) {
    // Crews are counted from 0 on the screen but from 1 in the choice: crew 2 becomes deckPosition
    // 3. saveCrews() subtracts the 1 again.
    m_choice.deckPosition = static_cast<int>(crew) + 1;
    m_choice.increasedResultCoefficient = rate;
    const auto no = m_outcomes.cancelled;
    // The player chose no rate here, but gets the double one as a gift. The next play costs
    // nothing, so the stamina step is left out.
    if (rate == 1 && isFreeAndDouble()) {
        m_choice.increasedResultCoefficient = 2;
        ask(
            text::NOT_CONSUME_STAMINA_AND_DOUBLE_DROP_POPUP_TITLE, text::ALERT_CONFIRM,
            {text::NOT_CONSUME_STAMINA_AND_DOUBLE_DROP_POPUP_LABEL,
             "<col=3>" +
                 std::string(text::NOT_CONSUME_STAMINA_AND_DOUBLE_DROP_POPUP_LABEL_WARNING)},
            [this] { checkConditions(); }, no);
    } else if (rate > 1) {
        // The values must stand in the order of the text's places: the single price, the price at
        // this rate, and then the rate three times.
        ask(
            formatText(text::CONFIRM_STAMINA_TIMES_TITLE.get(), rate), text::ALERT_CONFIRM,
            {formatText(text::CONFIRM_STAMINA_TIMES_CONTENT_TEXT.get(),
                        QuestDataManager::getStaminaOfNextPlay(m_terms.quest),
                        QuestDataManager::getStaminaOfNextPlay(m_terms.quest, rate), rate, rate,
                        rate)},
            [this] { checkStamina(); }, no);
    } else if (MstAreaModel::isVoyageArea(m_choice.areaId)) {
        // At rate 1 only voyage areas pass through the stamina step here; the others go straight
        // to the conditions.
        checkStamina();
    } else {
        checkConditions();
    }
}

void CrewDeparture::checkStamina() {
    const int needed =
        QuestDataManager::getStaminaOfNextPlay(m_terms.quest, m_choice.increasedResultCoefficient);
    // Areas whose kind costs no stamina pass without a look at the player's stamina.
    if (!Quest::kindOf(m_choice.areaId).costsStamina || UserStaminaChecker().check(needed)) {
        checkConditions();
        return;
    }
    // After a recovery the same check runs again, so a player who still has too little gets the
    // offer once more.
    StaminaOffer::show(
        m_screen, *m_screen.getCommonMenu(), needed,
        {.recovered = [this] { checkStamina(); }, .cancelled = m_outcomes.cancelled});
}

void CrewDeparture::checkConditions() {
    if (!needsWarning(m_terms.quest)) {
        askForReview();
        return;
    }
    std::string condition = m_terms.quest.conditionText;
    // Only the text of a lent crew has a place for a number: with a limit of 5 and 2 clears it
    // becomes 3.
    if (m_terms.isLent()) {
        // The text tells how often the quest can still be played.
        condition =
            formatText(condition, m_terms.limits.getClearLimit() - m_terms.quest.clearLimitCount);
    }
    ask(
        text::ALERT_TITLE, text::ALERT_CONFIRM, {text::ALERT_CONDITON, "<col=3>" + condition},
        [this] { askForReview(); }, m_outcomes.cancelled);
}

void CrewDeparture::askForReview() {
    // Each way through this step ends in saveCrews(). The platform's alert reports nothing back,
    // so the chain goes on at once, and a "no" to our own question declines the review but not the
    // battle.
    if (!m_terms.limits.asksForReview()) {
        saveCrews();
    } else if (LTStoreReview::is_support_store_review_alert()) {
        LTStoreReview::show_store_review_alert();
        saveCrews();
    } else {
        const auto review = [this] {
            execReview(RZSecret::text("m_store_review_page_ios").c_str(),
                       RZSecret::text("m_store_review_page_android").c_str());
            saveCrews();
        };
        ask("", text::ALERT_STORE_TRANSITION_CONFIRM,
            {"<col=3>" + std::string(text::ALERT_REVIEW_MESSAGE)}, review, [this] { saveCrews(); });
    }
}

// An earlier save may have been lost on its way; the server fights with what it has. Changes of
// other crews can wait.
void CrewDeparture::saveCrews() {
    if (!m_terms.getCrews().isUnsaved(m_choice.deckPosition - 1)) {
        checkNews();
        return;
    }
    const auto request = [this](RZHttpAgent& agent, AsyncCallback done) {
        m_terms.getCrews().saveDecks(agent, std::move(done));
    };
    askServer(&m_screen, request, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            checkNews();
            return;
        }
        // A failed save ends the departure, so no battle starts with a crew that the server hasn't
        // confirmed.
        m_outcomes.cancelled();
        readNewsFirst(m_screen, result);
    });
}

void CrewDeparture::checkNews() {
    askServer(&m_screen, checkImportantNews, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            leave();
            return;
        }
        m_outcomes.cancelled();
        // Once the news are read, the player has to press the button again.
        readNewsFirst(m_screen, result);
    });
}

void CrewDeparture::leave() {
    SoundManager::playTapSE();
    // Searched anew for each departure, which also replaces stories left from an earlier one.
    m_stories = MstAreaMapScenarioModel::searchAreaMapScenario(SCENARIO_TIMING_START_QUEST,
                                                               m_choice.areaId, m_choice.questId,
                                                               TutorialProgress::isInTutorial());
    playStories();
}

void CrewDeparture::playStories(bool hasToldOne) {
    // Each call plays one story, whose end calls this again. With two stories the list shrinks
    // from 2 to 1 to 0, and the third call opens the battle.
    if (m_stories.empty()) {
        constexpr int kAboveCrews = 10;
        const auto go = [this] { openBattle(); };
        engine::Sprite* const curtain =
            hasToldOne ? UIAnimation::createCrossTransitionSprite(engine::Call::create(go))
                       : nullptr;
        // After a story the curtain covers the change and its action opens the battle. Without a
        // curtain the owner's close() covers the screen and has to call "go" itself.
        curtain ? m_screen.getBaseLayer()->addChild(curtain, kAboveCrews) : m_outcomes.close(go);
        return;
    }
    // Runs before each story, so the owner's callback must bear being called several times.
    m_outcomes.leaving();
    // A copy, since erasing the front would leave a reference dangling. The story is taken out
    // before it plays, so that the next call finds only the rest.
    const AreaMapScenarioData story = m_stories.front();
    m_stories.erase(m_stories.begin());
    AdvLayer::playOver(m_screen, story.scenarioId, story.scenarioName,
                       story.isTransparentBackground, [this] { playStories(true); });
}

void CrewDeparture::openBattle() {
    m_screen.topScene(new Quest::QuestScene(m_choice));
}

void CrewDeparture::ask(const std::string& title, const std::string& question,
                        const std::vector<std::string>& lines, std::function<void()> yes,
                        std::function<void()> no) {
    std::string words;
    // Joins the lines with a break between them and none before the first.
    for (const std::string& line : lines) {
        words += (words.empty() ? "" : "\n") + line;
    }
    m_screen.popups().show({.rows = {title, PopupRow::scrolled(words), 8, question},
                            .buttons = {Popup::yes(std::move(yes)), Popup::no(std::move(no))}});
}

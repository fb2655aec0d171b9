/*
 * Shows popups that explain a quest or something the crew can do. showQuestDescription() puts up
 * the pages that the quest's conditions name, and showNextTip() walks through a table of
 * explanations and shows the first that is needed and not yet known. Both hand a TipPopup a Make,
 * a function that builds the inner popup around a given closing action. The popup holds Wait::Tip,
 * and closing it runs the follow-up, which for the table's tips marks them as known.
 */
#include "battle/menus/TipPopup.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/FirstOfType.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/menus/BattlePopups.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/special/ExceedSkills.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/ColorLayer.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

constexpr engine::Color4 kTipDimming{0, 0, 0, 200};

using Files = std::vector<std::string>;

TipPopup::Make pages(const Files& files) {
    // The files are copied into the function, as it may run after the caller's list is gone.
    return [files](const TapAction& ok) {
        return RZHelpPopup::create({.pages = files, .isOkLocked = true}, ok);
    };
}

// Pictures one below the other, in a popup that can be left at any time.
TipPopup::Make column(const Files& files) {
    return [files](const TapAction& ok) {
        constexpr float kWidth = 260;
        constexpr float kHeight = 300;
        constexpr float kPopupWidth = 288;
        InfoColumn pictures(kWidth);
        for (const std::string& file : files) {
            pictures.addPicture(file, 0);
        }
        // The button's action keeps its own copy of ok, since the reference is valid just during
        // this call while the button is pressed later.
        RZPopupWindow* const popup =
            Popup{.rows = {PopupRow::scrolled(pictures.build(), kHeight)},
                  .width = kPopupWidth,
                  .buttons = {Popup::ok()}}
                .create(RZPopupWindow::DEFAULT_BUTTON_PRIORITY,
                        [&ok](const std::function<void()>&) { return [ok] { ok(nullptr); }; });
        popup->setPosition(UtilityForKorvel::getGameWindowCenter());
        return popup;
    };
}

// The pages "NAME_help_01.png" and on; nothing without any: what is missing isn't explained.
template <const char* const& NAME, TipPopup::Make (*SHOW)(const Files&) = pages>
TipPopup::Make numberedPages() {
    // The number of files found so far also gives the next page: none yet asks for
    // "cho_help_01.png", one for "cho_help_02.png". The first gap ends the search, so a page after
    // a missing number isn't found.
    Files files;
    const auto page = [&files] {
        return formatText("%s_help_%02d.png", NAME, static_cast<int>(files.size()) + 1);
    };
    while (UtilityForFile::isExistFile(page())) {
        files.push_back(page());
    }
    return files.empty() ? TipPopup::Make() : SHOW(files);
}

// These are template arguments that numberedPages() takes by reference, so they have to be
// variables with static storage. Literals can't be used in their place.
constexpr const char* kExceedAttribute = "cho";
constexpr const char* kExceedType = "supertype";
constexpr const char* kExceedMultiple = "ex";
constexpr const char* kVersus = "versuscharacter";

// What this quest wants to be known before it begins.
Files descriptionPages(const QuestData& quest) {
    Files files;
    for (const MstQuestConditionModel& condition :
         MstQuestConditionModel::getConditionData(quest.questId)) {
        const JsonTree tree(condition.effectsJson.value());
        const ServerObject json(tree);
        // Once the quest has been cleared, just conditions flagged "always" still show their
        // pages.
        if (condition.conditionType.value() != MstQuestConditionModel::CONDITION_TYPE_START_POPUP ||
            (quest.clearCount > 0 && !json.flag("always"))) {
            continue;
        }
        for (const yajl_val file : json.items("file_name")) {
            // YAJL_GET_STRING gives null for a value that isn't a string. Such entries and empty
            // names are skipped.
            if (const char* name = YAJL_GET_STRING(file); name && *name) {
                files.emplace_back(name);
            }
        }
    }
    return files;
}

// One row of the table below: when a tip is needed, where it is stored that the player knows it,
// and how its popup is made.
struct Explanation {
    // Whether the crew has what it explains.
    bool (*isNeeded)(const Battle& battle);
    // A reference, so that setting it changes the stored value itself and not a copy in the table.
    const StoredValue<bool>& isKnown;
    // Nothing: there is no popup for it yet.
    TipPopup::Make (*make)();
};

// MEMBER is a pointer to a member of Actor, and one ally for whom it holds is enough.
template <auto MEMBER>
bool hasAny(const Battle& battle) {
    return battle.field.allies.find(MEMBER);
}

template <auto MEMBER>
bool exceeds(const Battle& battle) {
    // The ally needs both the kind of skill and mayExceed(), so owning such a skill isn't enough
    // for the tip.
    return battle.field.allies.find(
        [](const Actor& ally) { return ally.*MEMBER && mayExceed(ally); });
}

// A captain who can do something at a swipe, or gets hungry.
bool hasCaptainAction(const Battle& battle) {
    using E = CaptainEffect;
    constexpr std::array kActions{E::Jump, E::Combine, E::Gear, E::Stealth, E::Renko, E::Hungry};
    return battle.field.allies.find([&](const Actor& ally) {
        // Hunger is looked up with has(), the other actions with ownEffect(). The mark is tested
        // first, so allies without it are passed over.
        return ally.hasCaptainMark() && std::ranges::any_of(kActions, [&](E action) {
                   return action == E::Hungry ? has(battle, ally, action)
                                              : ownEffect(battle, ally, action) != nullptr;
               });
    });
}

// A special that wants the player's choice or his taps.
bool hasSpecialAction(const Battle& battle) {
    return battle.field.allies.find([](const Actor& ally) {
        // An action skill counts at once. Otherwise the effects of stages 1 to 3 are searched, so
        // a tip comes up even if the effect belongs to a stage not reached yet.
        return ally.isActionSkill || std::ranges::any_of(std::array{1, 2, 3}, [&ally](int stage) {
                   const std::vector<SkillEffect>& effects = effectsOf(ally.skill, stage);
                   return firstOfType(effects, EffectType::TransformToy) ||
                          firstOfType(effects, EffectType::DelayedSkill);
               });
    });
}

using User = UserConditionModel;
// The order is the order of showing, as showNextTip() takes the first row that fits. A new tip
// needs its own stored flag, or closing another would mark it as known too.
const Explanation kExplanations[]{
    {hasCaptainAction, User::isShowedLeaderActionTip,
     []() -> TipPopup::Make {
         return [](const TapAction& ok) {
             return createHintPopup(rzresource::quest::LEADER_ACTION_TIP_TITLE,
                                    "UI_Quest_leaderskill_tips_01.png",
                                    rzresource::quest::LEADER_ACTION_TIP_DESCRIPTION, ok);
         };
     }},
    {exceeds<&Actor::usesExceedAttributeSkill>, User::isShowedExceedAttributeHelpInQuest,
     numberedPages<kExceedAttribute>},
    {exceeds<&Actor::usesExceedTypeSkill>, User::isShowedExceedTypeHelpInQuest,
     numberedPages<kExceedType>},
    {exceeds<&Actor::usesExceedMultipleSkill>, User::isShowedExceedMultipleHelpInQuest,
     numberedPages<kExceedMultiple>},
    {hasSpecialAction, User::isShowedSkillActionHelpInQuest,
     []() -> TipPopup::Make {
         return [](const TapAction& ok) {
             return createHintPopup(rzresource::quest::SPECIAL_SKILL_TIP_TITLE,
                                    "UI_Quest_skill_tips_01.png",
                                    rzresource::quest::SPECIAL_SKILL_TIP_DESCRIPTION, ok);
         };
     }},
    {hasAny<&Actor::hasVersusSkill>, User::isShowedVersusSkillHelpInQuest,
     numberedPages<kVersus, column>},
};

// When more captains' actions have been released, they are explained anew.
void remindOfLeaderActions(const QuestData& quest) {
    const auto count = static_cast<int>(quest.leaderActionHelps.size());
    // If 2 were stored and the quest now has 3, the tip counts as unknown again and 3 is stored.
    // With equal numbers nothing changes. A smaller number also counts as a difference.
    if (count != User::getReleasedLeaderActionDescripotionCount()) {
        User::isShowedLeaderActionTip.set(false);
        User::updateReleasedLeaderActionDescripotionCount(count);
    }
}

}  // namespace

TipPopup::TipPopup(BattleRun& run, const Make& make, std::function<void()> then)
    : BaseScreenElement(run), m_then(std::move(then)), m_wait(run.waits->hold(Wait::Tip)) {
    auto* node = engine::Node::create();
    node->addChild(engine::ColorLayer::create(kTipDimming));
    // The inner popup gets close() as its action, so its button and the back key end up in the
    // same place.
    engine::Node* popup = make([this] { close(); });
    node->addChild(popup);
    place(node, ScreenDepth::Menu);
    UIAnimation::showPopup(popup);
    // Sets the visibility at once, or the tip could be seen over a story scene until the first
    // regular tick.
    tick();
}

void TipPopup::close() {
    // Button and back key may both arrive. The second finds the popup ended, so the sound and
    // m_then come once.
    if (hasEnded()) {
        return;
    }
    end();
    SoundManager::playTapSE();
    if (m_then) {
        m_then();
    }
}

void TipPopup::tick() {
    // A quest may begin with a scene of the story, which goes first.
    setVisible(!m_run.waits->any({Wait::Story}));
}

bool TipPopup::message(const Message& message) {
    if (message.kind == Message::Kind::BackKey) {
        close();
        return true;
    }
    return false;
}

void showQuestDescription(BattleRun& run) {
    if (!run.hasPlayer) {
        return;
    }
    // Comes before the files are looked at, so the captains' tip is renewed even if the quest has
    // no pages. It has to run before showNextTip() to have an effect there.
    remindOfLeaderActions(run.battle->quest);
    const Files files = descriptionPages(run.battle->quest);
    if (!files.empty()) {
        // No follow-up is passed, so nothing is marked as known, and the same pages come again the
        // next time their conditions hold.
        run.elements->add<TipPopup>(pages(files));
    }
}

// Shows at most one tip and answers whether it did, so a caller can go on calling until it gets
// false. The flag is set when the tip is closed: a call before that would put up the same tip
// again.
bool showNextTip(BattleRun& run) {
    for (const Explanation& explanation : kExplanations) {
        if (!run.hasPlayer || !explanation.isNeeded(*run.battle) || explanation.isKnown()) {
            continue;
        }
        // An empty Make, as from numberedPages() without files, is passed over and not marked as
        // known. The tip is then shown once its pages exist.
        if (const TipPopup::Make make = explanation.make()) {
            // The reference outlives the popup, because it points into the static table.
            run.elements->add<TipPopup>(make, [&explanation] { explanation.isKnown.set(true); });
            return true;
        }
    }
    return false;
}

}  // namespace Quest

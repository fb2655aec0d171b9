/*
 * Holds the battle while the player answers a skill's question, and offers a grid of tappable
 * pictures for such popups. A choice takes its wait when it is constructed; tick() then checks
 * whether its turn has come, and either chooses automatically or shows what build() returns. ask()
 * puts an alert in the question's place until it is closed. PickGrid keeps its picks as indices in
 * order of picking and redraws marks, shades, lights and numbers from that list after each change.
 */
#include "battle/menus/ChoicePopup.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/bars/MemberChoice.h"
#include "battle/bars/SlotChoice.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/UIAnimation.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

constexpr int kAlertPriority = RZPopupWindow::DEFAULT_BUTTON_PRIORITY - 1;

constexpr engine::Color3 kFree{128, 128, 128};
constexpr engine::Color3 kShut{64, 64, 64};

enum Tag { TAG_MARK = 1, TAG_SHADE, TAG_NUMBER };

void show(engine::Node& item, int tag, bool isShown) {
    if (engine::Node* node = item.getChildByTag(tag)) {
        node->setVisible(isShown);
    }
}

engine::Sprite* add(engine::Node& item, const std::string& file, const engine::Point& place,
                    int depth, int tag) {
    engine::Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(file);
    sprite->setPosition(place);
    sprite->setVisible(false);
    item.addChild(sprite, depth, tag);
    return sprite;
}

}  // namespace

// Only a bright grid with a single pick lets the choice move from item to item. The callbacks
// capture this, so the grid must stay at its address as long as its items can be tapped.
PickGrid::PickGrid(const std::vector<engine::Node*>& pictures, int most, Look look)
    : m_most(most), m_isMoving(most == 1 && look == Look::Bright) {
    for (engine::Node* picture : pictures) {
        engine::Node* ground =
            UtilityForLayout::safeCreateForCCSprite("quest_ui_pop_abilityicon_flame.png");
        if (look == Look::Bright) {
            // As large, but nothing of it is seen.
            const engine::Size size = ground->getContentSize();
            ground = engine::Node::create();
            ground->setContentSize(size);
        }
        auto* item = RZMenuItemSprite::create(ground);
        // Whoever has touched the wrong one takes it back at once.
        item->setTapGuardEnabled(false);
        const engine::Size size = item->getContentSize();
        const engine::Point middle{size.width / 2, size.height / 2};
        picture->setPosition(middle);
        item->addChild(picture, 1);
        if (look == Look::Framed) {
            add(*item, "quest_ui_pop_abilityicon_flame_on.png", middle, 3, TAG_MARK);
            add(*item, "quest_ui_pop_abilityicon_flame_off.png", middle, 3, TAG_SHADE);
        } else {
            // A picture that is no sprite leaves a null here, which keeps lights and items on the
            // same indices; refresh() passes over it.
            m_lights.push_back(dynamic_cast<engine::Sprite*>(picture));
        }
        item->setCallback([this, index = static_cast<int>(m_items.size())] { toggle(index); });
        m_items.push_back(item);
    }
    refresh();
}

// The limit is capped by the number of items: with a most of 3 and two items, two picks already
// make it full.
bool PickGrid::isFull() const {
    return static_cast<int>(m_picks.size()) >= std::min<int>(m_most, m_items.size());
}

void PickGrid::explainBy(const std::function<void(int index)>& explain) {
    for (int i = 0; i < static_cast<int>(m_items.size()); ++i) {
        m_items[static_cast<size_t>(i)]->setLongTapTarget([this, explain, i] {
            m_held = i;
            explain(i);
        });
    }
}

// Has to be polled: the held index stays set until its item is no longer selected, and toggle()
// ignores that item meanwhile.
bool PickGrid::hasLetGo() {
    if (!m_held || m_items[static_cast<size_t>(*m_held)]->isSelected()) {
        return false;
    }
    m_held.reset();
    return true;
}

void PickGrid::toggle(int index) {
    if (m_held == index) {
        return;
    }
    const auto found = std::ranges::find(m_picks, index);
    const bool isPicked = found != m_picks.end();
    if (isPicked && m_isMoving) {
        // One of them is always chosen.
        return;
    }
    if (isPicked) {
        m_picks.erase(found);
    } else if (m_isMoving) {
        m_picks = {index};
    } else if (!isFull()) {
        m_picks.push_back(index);
    } else {
        return;
    }
    playBattleSE(isPicked ? "se_tap_ng.ogg" : "se_move.ogg");
    refresh();
}

// Checks the index only; the limit and an earlier pick of the same item are for the caller to
// mind.
void PickGrid::pick(int index) {
    if (index >= 0 && index < static_cast<int>(m_items.size())) {
        m_picks.push_back(index);
        refresh();
    }
}

void PickGrid::refresh() {
    for (size_t i = 0; i < m_items.size(); ++i) {
        engine::Node& item = *m_items[i];
        const auto pick = std::ranges::find(m_picks, static_cast<int>(i));
        const bool isPicked = pick != m_picks.end();
        show(item, TAG_MARK, isPicked);
        // A moving grid shuts nothing even when full, because a tap on another item still counts
        // there.
        const bool isShut = !isPicked && isFull() && !m_isMoving;
        show(item, TAG_SHADE, isShut);
        if (i < m_lights.size() && m_lights[i]) {
            m_lights[i]->setColor(isPicked ? engine::kWhite : isShut ? kShut : kFree);
        }
        // Numbers are made anew because taking a pick back moves the later ones up: of the picks
        // 4, 1, 2, taking back 4 turns item 1's number from 2 into 1.
        if (engine::Node* number = item.getChildByTag(TAG_NUMBER)) {
            number->removeFromParent();
        }
        if (isPicked && m_most > 1) {
            const auto order = pick - m_picks.begin() + 1;
            engine::Sprite* number =
                add(item, "quest_type_number_" + std::to_string(order) + ".png",
                    {item.getContentSize().width, item.getContentSize().height}, 4, TAG_NUMBER);
            number->setAnchorPoint({1, 1});
            number->setVisible(true);
        }
    }
}

ChoicePopup::ChoicePopup(BattleRun& run, Choice choice)
    : BaseScreenElement(run), m_choice(std::move(choice)), m_wait(run.waits->hold(Wait::Choice)) {}

// Member choices must all be over and no slot choice may be left; among the choice popups, the one
// that find() returns goes first.
bool ChoicePopup::isNext() const {
    const std::vector<MemberChoice*> members = m_run.elements->all<MemberChoice>();
    return std::ranges::all_of(members, &MemberChoice::isOver) &&
           !m_run.elements->find<SlotChoice>() && m_run.elements->find<ChoicePopup>() == this;
}

void ChoicePopup::tick() {
    if (m_isOpen) {
        return;
    }
    const Battle& battle = *m_run.battle;
    // Tested ahead of the turn order: with the team's health at 0 or below, the choice ends
    // unanswered even while others are before it.
    if (battle.field.status.teamHp <= 0) {
        finish();
        return;
    }
    // In an interlude nobody is waited for: whoever still has to strike goes on only after it.
    const bool goOn = m_run.logic->state() == DirectorState::PlayerTurn;
    // Whether the allies stand still matters only in the player's turn; a running skill or an
    // earlier choice holds the popup back in any state.
    if ((goOn && !battle.allStopped(Team::Allies)) || m_run.waits->any({Wait::Skill}) ||
        !isNext()) {
        return;
    }
    // Set before anything is built, so later ticks return early even if build() gives nothing.
    m_isOpen = true;
    if (!m_run.hasPlayer) {
        chooseAutomatically();
        finish();
        return;
    }
    RZPopupWindow* const popup = build();
    if (!popup) {
        finish();
        return;
    }
    auto* node = engine::Node::create();
    node->addChild(popup);
    m_popup = popup;
    place(node, ScreenDepth::Choice);
    UIAnimation::showPopup(popup);
    playBattleSE("se_quest_genki_max.ogg");
}

bool ChoicePopup::message(const Message& message) {
    if (!m_popup) {
        return false;
    }
    if (message.kind == Message::Kind::BackKey) {
        if (m_alert) {
            m_leaveAlert();
        }
        return true;
    }
    // The chips behind it take no taps.
    return true;
}

// The question must be open, since it is hidden here and its node carries the alert. An empty yes
// makes a notice with one button. Otherwise the yes button runs the callback without closing the
// alert, while no and the back key close it and bring the question back.
void ChoicePopup::ask(const std::string& text, std::function<void()> yes) {
    closeAlert();
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(kAlertPriority, {220, 0});
    // isNo is taken now because yes is moved into its button below.
    const auto back = [this, isNo = yes != nullptr] {
        if (isNo) {
            playBattleSE("se_tap_ng.ogg");
        } else {
            SoundManager::playTapSE();
        }
        closeAlert();
    };
    m_leaveAlert = back;
    if (yes) {
        popup->addYesNoButton(
            [yes = std::move(yes)] {
                SoundManager::playTapSE();
                yes();
            },
            back);
    } else {
        popup->addYesButton(back);
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextAreaTitle(text);
    popup->resizeHeight();
    m_popup->setVisible(false);
    m_node->addChild(popup, 1);
    m_alert = popup;
    UIAnimation::showPopup(popup);
}

void ChoicePopup::closeAlert() {
    if (m_alert) {
        m_alert->removeFromParent();
        m_alert = nullptr;
        m_popup->setVisible(true);
    }
}

void ChoicePopup::finish() {
    end();
    setVisible(false);
}

}  // namespace Quest

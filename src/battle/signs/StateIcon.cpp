/*
 * Builds a state's icon from animation players and moves them on by one frame per update().
 * build() makes the coming and staying animations; the number, signs and marks stay away until the
 * coming one has ended. Each update() first rebuilds the icon if the state's looks have changed,
 * then turns the state's request flags into shots that play once, refreshes the number and moves
 * the players on. Taking a request clears its flag in the state, so a second icon of the same
 * state wouldn't see it.
 */
#include "battle/signs/StateIcon.h"

#include <algorithm>
#include <utility>

#include "battle/actors/AbnormalState.h"
#include "battle/signs/StateLook.h"
#include "battle/signs/StatePicture.h"
#include "engine/AtlasLabel.h"
#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr int kTicksOfStep = 61;
constexpr const char* kTurnsChanged = "state_icon_effect_extension.ssd";
constexpr engine::Color3 kFrozen{70, 184, 255};

struct Request {
    bool AbnormalState::*flag;
    const char* file;
    int depth;
    bool hidesIcon = false;
    bool isAboutTurns = false;
    // It lies where the number does.
    bool isAtNumber = false;
};
// Gone through in this order on each tick, and each flag that is set plays its own shot. The first
// three share a file, but the third leaves the number without a pulse.
constexpr Request kRequests[]{
    {&AbnormalState::extendTurnRequested, kTurnsChanged, 12, false, true},
    {&AbnormalState::decreaseRequested, kTurnsChanged, 12, false, true},
    {&AbnormalState::countDownRequested, kTurnsChanged, 12},
    {&AbnormalState::overwriteRequested, "state_icon_l88_skill_overtext.ssd", 16, true, false,
     true},
    {&AbnormalState::multiLastTapEnhanceRequested, "state_icon_246_up_skill.ssd", 18, true},
    {&AbnormalState::keepRequested, "state_icon_effect_effect_keep.ssd", 12},
    {&AbnormalState::pressureRequested, "state_icon_unfavorable_effect.ssd", 17},
};

// States that come on top of others of their kind.
bool isDouble(StateKind kind) {
    return kind == StateKind::SecondAttackUp || kind == StateKind::SecondAttributeInfluence ||
           kind == StateKind::SecondSlotFactorUp;
}

// Without pileupExpand the count doesn't matter. With it, counts below 2 give double_0, 4 gives
// double_2 and the others, such as 2, 3 or 5, give double_1.
const char* pileUpFile(const AbnormalState& state) {
    if (!state.pileupExpand) {
        return "state_icon_overwrite.ssd";
    }
    return state.pileUpCount < 2    ? "state_icon_overwrite_double_0.ssd"
           : state.pileUpCount == 4 ? "state_icon_overwrite_double_2.ssd"
                                    : "state_icon_overwrite_double_1.ssd";
}

int numberOf(const AbnormalState& state) {
    return state.abnormalState == StateKind::CountedSkills ? state.stockCount : state.left();
}

}  // namespace

StateIcon::StateIcon(engine::Node& parent, const AbnormalState& state, const Form& form)
    : m_kind(state.abnormalState),
      m_form(form),
      m_node(engine::Node::create()),
      m_icon(engine::Node::create()),
      m_numberNode(engine::Node::create()),
      m_comesStronger(state.pileupExpand || state.pileUpCount == 2) {
    m_node->setContentSize({form.touched.width, form.touched.height});
    // The form is measured from the icon's middle. With touched.origin() at {-20, -20} the middle
    // lies at {20, 20} within m_node, and setPosition() adds the origin back, so the middle lands
    // on the place it is given.
    const engine::Point middle = engine::Point() - form.touched.origin();
    m_icon->setPosition(middle);
    m_numberNode->setPosition(middle + form.number);
    m_numberNode->setVisible(false);
    m_node->addChild(m_icon);
    m_node->addChild(m_numberNode, 1);
    parent.addChild(m_node);
    build(state);
    if (isDouble(m_kind)) {
        play({"state_icon_259_skill.ssd"}, 19);
    }
}

StateIcon::~StateIcon() {
    m_node->removeFromParent();
}

RZSSPlayer* StateIcon::add(const SignFile& sign, int depth) {
    return sign.file.empty() ? nullptr
                             : addAnimation(*m_icon, sign.file, 1, {}, depth, sign.changes);
}

void StateIcon::build(const AbnormalState& state) {
    m_subject = subjectOf(state);
    // This takes the marks' players away too, so their list is just cleared, and buildMarks() has
    // to run again if the number is already seen.
    m_icon->removeAllChildren();
    m_marks.clear();
    // A file of the form's own leaves the coming animation empty, for which add() gives null, so
    // the icon stands there at once.
    const StateLook look =
        *m_form.file ? StateLook{.staying = {m_form.file}} : lookOf(state, m_step);
    m_coming = m_form.isBack ? nullptr : add(look.coming, 10);
    m_staying = add(look.staying, 10);
    if (m_staying) {
        m_staying->setVisible(!m_coming);
    }
    m_signs = engine::Node::create();
    // After a later build the number is visible already and moveOn() won't show the signs again,
    // so they take over its state here.
    m_signs->setVisible(m_numberNode->isVisible());
    m_icon->addChild(m_signs, 13);
    if (state.isBattle) {
        addPicture(*m_signs, "quest_battle_count.png", {0, 10}, 0);
    }
    // The two take turns.
    constexpr float kFlash = 2;
    if (state.versus) {
        engine::Sprite* const sign = addPicture(*m_signs, "quest_ui_effect_vs.png", {}, 1);
        sign->setOpacity(0);
        UIAnimation::delayFlashForever(sign, kFlash, kFlash, 0, 255);
    }
    if (state.ignoreObliterate) {
        UIAnimation::delayFlashForever(addPicture(*m_signs, "quest_ui_effect_cancel.png", {}, 1),
                                       kFlash, 0, state.versus ? kFlash : 0, 255);
    }
}

void StateIcon::removeMarks() {
    for (Mark& mark : m_marks) {
        removePart(mark.player);
    }
    m_marks.clear();
}

void StateIcon::buildMarks(const AbnormalState& state) {
    removeMarks();
    for (const StateMark& look : marksOf(state, m_step)) {
        if (RZSSPlayer* mark = add(look.sign, look.depth)) {
            mark->setPosition(look.shift);
            mark->setRotation(look.rotation);
            mark->setScale(look.scale);
            m_marks.push_back({mark, look.repeats});
        }
    }
    placeNumber();
}

// How far the number makes room for marks, which need the corner.
float StateIcon::besideMarks() const {
    const bool leavesCorner =
        m_kind == StateKind::DamageCut || m_kind == StateKind::EnemyDamageCut ||
        m_kind == StateKind::CountedDamageCut || m_kind == StateKind::CaptainExchange;
    // In a crowd the icon is drawn at 0.65 of its size, so the room shrinks from 10 to 6.5.
    return m_marks.empty() || leavesCorner ? 0 : m_frame ? 6.5f : 10;
}

void StateIcon::placeNumber() {
    m_numberNode->setPosition(m_icon->getPosition() + m_form.number -
                              engine::Point{besideMarks(), 0});
}

// Shots hang on m_node, not on m_icon: they outlive a build(), keep their size in a crowd and are
// still seen while they hide the icon.
void StateIcon::play(const SignFile& sign, int depth, bool hidesIcon, float toTheLeft) {
    const engine::Point place = m_icon->getPosition() + m_form.shots - engine::Point{toTheLeft, 0};
    if (RZSSPlayer* player = addAnimation(*m_node, sign.file, 1, place, depth, sign.changes)) {
        m_shots.push_back({player, hidesIcon});
    }
}

void StateIcon::takeRequests(AbnormalState& state) {
    for (const Request& request : kRequests) {
        if (std::exchange(state.*request.flag, false)) {
            play({request.file}, request.depth, request.hidesIcon,
                 request.isAtNumber ? besideMarks() : 0);
            if (request.isAboutTurns) {
                m_pulse.start();
            }
        }
    }
    // Taken before the condition: there the || would skip it whenever pileUpRequested is set, and
    // the raise would play a second time on the next tick.
    const bool comesStronger = std::exchange(m_comesStronger, false);
    if (std::exchange(state.pileUpRequested, false) || comesStronger) {
        play({pileUpFile(state)}, 13);
        play({"state_icon_overwrite_pileup.ssd",
              {{"state_icon_pileup_dummy.png", stillLookOf(state)}}},
             14);
    }
    // m_wasLowered is updated either way, but the shot plays just on the tick when the reduction
    // goes from zero to something else.
    if (const bool isLowered = state.reductionDecreaseState != 0;
        isLowered != std::exchange(m_wasLowered, isLowered) && isLowered) {
        play({"state_icon_265_skill.ssd"}, 13);
    }
}

void StateIcon::showNumber(const AbnormalState& state) {
    const int number = numberOf(state);
    if (number != m_shownNumber) {
        m_shownNumber = number;
        m_numberNode->removeAllChildren();
        // A state that ends by damage shows that in place of a number.
        engine::Node* shown = state.hpCondition > 0
                                  ? engine::Sprite::create("quest_effect_sub_lifebar.png")
                                  : createStateNumber(m_kind, number);
        if (shown) {
            m_numberNode->addChild(shown);
        }
        // Null for the life bar or when there is no picture, so neither is coloured below.
        m_number = dynamic_cast<engine::AtlasLabel*>(shown);
    }
    if (m_number) {
        m_number->setColor(state.turnFrozen ? kFrozen : engine::kWhite);
    }
    if (m_pulse.isRunning()) {
        m_numberNode->setScale(m_pulse.next());
    }
}

void StateIcon::moveOn(const AbnormalState& state) {
    if (m_coming) {
        m_coming->next();
        if (m_coming->isEndOfAnimation()) {
            removePart(m_coming);
            if (m_staying) {
                m_staying->setVisible(true);
            }
        }
    }
    if (m_coming) {
        return;
    }
    if (!m_numberNode->isVisible()) {
        m_numberNode->setVisible(true);
        m_signs->setVisible(true);
        buildMarks(state);
    }
    // A repeating mark that has ended waits for the staying animation's next round, which keeps
    // them in step. Without a staying animation every tick is a new round, and such a mark
    // restarts as soon as it ends.
    const bool isNewRound = !m_staying || m_staying->isEndOfAnimation();
    if (m_staying) {
        isNewRound ? m_staying->head() : m_staying->next();
    }
    for (const Mark& mark : m_marks) {
        if (!mark.player->isEndOfAnimation()) {
            mark.player->next();
        } else if (mark.repeats && isNewRound) {
            mark.player->head();
        }
    }
}

void StateIcon::update(AbnormalState& state) {
    const size_t steps = stepsOf(state);
    const bool isNextStep = steps > 1 && ++m_stepTicks >= kTicksOfStep;
    if (isNextStep) {
        m_stepTicks = 0;
        m_step = (m_step + 1) % steps;
    }
    // The flag is just read here; takeRequests() clears it further down, so this has to come
    // first.
    const bool isChanged = subjectOf(state) != m_subject || state.overwriteRequested;
    if (isChanged || (isNextStep && m_kind == StateKind::SlotFactorChange)) {
        // The new animation goes on from the old one's frame, cut to its own length: frame 50
        // becomes 39 in one with 40 frames.
        const int frame = m_staying ? m_staying->getCurrentFrame() : 0;
        build(state);
        // The icon is there already: it doesn't come anew.
        removePart(m_coming);
        if (m_staying) {
            m_staying->setVisible(true);
            m_staying->specifyFrame(std::min(frame, m_staying->getTotalFrame() - 1));
        }
    }
    // A build() has thrown the marks away, and a step may show another state in them. Before the
    // number is seen, this is left to moveOn().
    if ((isChanged || isNextStep) && m_numberNode->isVisible()) {
        buildMarks(state);
    }
    takeRequests(state);
    showNumber(state);
    moveOn(state);
    bool isHidden = false;
    // The icon is hidden as long as at least one running shot asks for it, and is back on the tick
    // that removes the last such shot.
    std::erase_if(m_shots, [&isHidden](Shot& shot) {
        if (shot.player->isEndOfAnimation()) {
            removePart(shot.player);
            return true;
        }
        shot.player->next();
        isHidden |= shot.hidesIcon;
        return false;
    });
    m_icon->setVisible(!isHidden);
}

void StateIcon::setCrowded(bool isCrowded) {
    if (isCrowded == static_cast<bool>(m_frame)) {
        return;
    }
    m_icon->setScale(isCrowded ? 0.65f : 1);
    if (isCrowded) {
        m_frame = addPicture(*m_node, "state_icon_229_skill.png", m_icon->getPosition(), -1);
        m_frame->setScale(0.75f);
    } else {
        removePart(m_frame);
    }
    // Has to come after m_frame has changed, since besideMarks() chooses the room by it.
    placeNumber();
}

}  // namespace Quest

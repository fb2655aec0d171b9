/*
 * Draws the chip of one party member and turns touches on it into attacks, skills and special
 * actions. The tick looks the member up, refreshes the parts and decides whether the chip is lit,
 * dimmed or pulsing. A touch is followed by its finger from touch() to release(), which sends a
 * request to the taps or hands the member to a running MemberChoice. Drawing and input both rely
 * on mayBeTapped(). A tap on a fortress that has not settled is kept in m_isTapHeld until
 * sendHeldTap() can send it or has to drop it.
 */
#include "battle/bars/StatusChip.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/SkillCharge.h"
#include "battle/bars/ActionGuides.h"
#include "battle/bars/MemberChoice.h"
#include "battle/bars/PartyPanel.h"
#include "battle/bars/SlotChoice.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/FortressWays.h"
#include "battle/effects/TapEffects.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/SkillWindow.h"
#include "battle/skills/Answers.h"
#include "battle/special/Crew.h"
#include "battle/special/Rush.h"
#include "battle/special/Toys.h"
#include "battle/taps/Timing.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr float kPressedScale = 0.95f;
// Swipes are measured by height from the middle of the chip, not from where the finger came down.
constexpr float kSwipe = 50;
constexpr float kShortSwipe = 20;
constexpr float kTouchedShare = 0.8f;

// The place must be from 0 to 5, as chipPlaceOf() gives it; it is not checked here.
const rzlayout::Layout& frameAt(int place) {
    using namespace rzlayout::quest_ui;
    static const std::array<const rzlayout::Layout*, 6> kFrames{
        &QUEST_FRAME_BASE_1, &QUEST_FRAME_BASE_2, &QUEST_FRAME_BASE_3,
        &QUEST_FRAME_BASE_4, &QUEST_FRAME_BASE_5, &QUEST_FRAME_BASE_6};
    return *kFrames[static_cast<size_t>(place)];
}

// An unknown attribute looks like the first.
std::string iconOf(Attribute attribute) {
    return UtilityForCharacter::getQuestAttributeIconFilename(
        std::max(1, static_cast<int>(attribute)));
}

// Toys look like the one in their crew who has made them.
std::string faceOf(const Battle& battle, const Actor& actor) {
    // A maker with the number 7 gives character_0007_q_toy.png.
    const int maker = toyMakerOf(battle, actor);
    return maker > 0 ? formatText("character_%04d_q_toy.png", maker)
                     : "character_" + actor.fileKey() + "_q.png";
}

// Answers false when the sprite shows that file already.
bool change(engine::Sprite& sprite, std::string& shown, const std::string& file) {
    // The new name is stored before the file is tried. If it cannot be loaded, the old picture
    // stays and the next call with the same name does not try again.
    if (std::exchange(shown, file) == file) {
        return false;
    }
    if (const engine::Sprite* other = engine::Sprite::create(file)) {
        sprite.setTexture(other->getTexture());
        sprite.setTextureRect(other->getTextureRect());
    }
    return true;
}

// Shines from behind the face.
class Flash : public Effect {
public:
    Flash(BattleRun& run, engine::Node& chip)
        : Effect(run, "quest_multiplecharacter_change_skill_anime_1.ssd", {80, 31},
                 ScreenDepth::ChipEffect) {
        constexpr int kDepth = 9;
        // The player moves from the screen into the chip, so its position counts from the chip's
        // corner. Depth 9 is below the face, which has 12.
        if (player()) {
            player()->removeFromParent();
            chip.addChild(player(), kDepth);
        }
    }
};

}  // namespace

// Row 2 with column 1 gives (2 - 1) * 2 + 1 = 3. A row outside 1 to 3 is treated as the first,
// which keeps the result within 0 to 5.
int chipPlaceOf(const Actor& actor) {
    const int row = actor.transform.row;
    return (row >= 1 && row <= 3 ? row - 1 : 0) * 2 + (actor.transform.column == 1 ? 1 : 0);
}

StatusChip::StatusChip(BattleRun& run, int slotIndex, bool isPartners)
    : BaseScreenElement(run), m_isPartners(isPartners) {
    const Actor* const shown =
        field().allies.find([slotIndex](const Actor& ally) { return ally.slotIndex == slotIndex; });
    if (!shown) {
        // The parts are not built in this case, which is why message() asks hasEnded() before it
        // touches them.
        end();
        return;
    }
    // The chip belongs to a member, not to a place: actor() finds him by this number, while at()
    // compares his current slot index.
    m_owner = shown->originalSlotIndex;
    m_frame = UtilityForLayout::createSpriteFromRZLayout(frameAt(chipPlaceOf(*shown)));
    m_faceFile = faceOf(*run.battle, *shown);
    m_face = addPicture(*m_frame, m_faceFile, {77, 34}, 12);
    m_gauge.emplace(*m_frame, *shown);
    m_attributeFrame = addPicture(*m_frame, "quest_frame_attribute.png", {75, 33}, 16);
    m_attributeFile = iconOf(shown->attributeInForce());
    m_attribute = addPicture(*m_frame, m_attributeFile, {111, 14}, 17);
    if (shown->isMultipleCharacter()) {
        m_forms = addPicture(*m_frame, "quest_ui_multiplecharacter_icon.png", {5, 34}, 12);
    }
    m_captain.emplace(*m_frame);
    m_type.emplace(*m_frame, TypeMark::Of::Main);
    m_subType.emplace(*m_frame, TypeMark::Of::Sub);
    m_marks.emplace(*m_frame);
    m_states.emplace(*m_frame);
    m_slot.emplace(*m_frame);
    m_actions.emplace(*m_frame);
    if (shown->hasVersusSkill) {
        m_special.emplace(*m_frame, SpecialGauge::Of::Versus);
    } else if (shown->hasSuperChangeSkill) {
        m_special.emplace(*m_frame, SpecialGauge::Of::SuperChange);
    }
    // The chip has room for one of these, so the first kind that fits is kept and the second is
    // not tried.
    for (const auto kind : {PowerGauge::Of::Gear, PowerGauge::Of::Renko}) {
        if (!m_power && PowerGauge::isOf(*shown, kind)) {
            m_power.emplace(*m_frame, kind);
        }
    }
    place(m_frame, ScreenDepth::Chips + slotIndex);
    // The callbacks refer to this chip, so the press must not outlive it. It explains something
    // only while a finger rests here, outside lessons.
    m_hold.emplace(
        m_frame.get(),
        HeldPress::Help{[this] { return m_finger && !m_run.isLesson && mayBeExplained(); },
                        [this] { explain(); }, [this] { endExplanation(); }, false, true},
        HeldPress::TICKS_ON_CHIP);
}

StatusChip::~StatusChip() {
    // The press closes the explanation that it has opened, which needs the other parts.
    m_hold.reset();
}

// The partner's chips are passed over, since their slot indices belong to another field and could
// match by chance.
StatusChip* StatusChip::at(const BattleRun& run, int slotIndex) {
    for (StatusChip* chip : run.elements->all<StatusChip>()) {
        const Actor* const owner = chip->m_isPartners ? nullptr : chip->actor();
        if (owner && owner->slotIndex == slotIndex) {
            return chip;
        }
    }
    return nullptr;
}

Actor* StatusChip::actor() const {
    return field().allies.at(m_owner);
}

// Decides for the whole chip which side's members it reads, so actor() needs no case of its own.
BattleField& StatusChip::field() const {
    return m_isPartners ? m_run.battle->partner : m_run.battle->field;
}

bool StatusChip::mayBeTapped() const {
    const Actor* tapped = actor();
    // Toys act by themselves, and while one is due nobody else can be tapped. Only a rush goes on
    // with others' taps, and the toy waits for its end.
    return tapped && tapped->uniqueAbnormalState.toyTurns <= 0 &&
           (isRushGoingOn(*m_run.battle) || !nextToy(*m_run.battle)) && mayStrike(*tapped);
}

// All of these have to hold. The taps left are compared with 0 alone, so a negative number lets
// the member strike. A held tap blocks further ones until sendHeldTap() has cleared it. Toys are
// judged by this too, without the extra conditions for the player's taps.
bool StatusChip::mayStrike(const Actor& member) const {
    return !m_isPartners && !m_isTapHeld && m_run.logic->mayPlayerAct() &&
           member.status.tapOrder < 0 && member.motion != Motion::Scroll &&
           member.motion != Motion::Damage && tapsLeft(*m_run.battle) != 0 &&
           canTap(*m_run.battle, member) && mayFollowRush(*m_run.battle, member) &&
           std::ranges::find(m_run.restingChips, member.slotIndex) == m_run.restingChips.end();
}

// In the partner's turn the own chips, too, can be looked at but not used.
bool StatusChip::isOnlyRead() const {
    return m_isPartners || m_run.logic->state() == DirectorState::CoopPartnerTurn;
}

// When the chip can be used, the same finger may still become a tap, so explaining asks for no
// less than tapping does.
bool StatusChip::mayBeExplained() const {
    const Actor* shown = actor();
    return isOnlyRead() ? shown && !shown->isHungry() && shown->uniqueAbnormalState.toyTurns <= 0
                        : mayBeTapped();
}

// A frame 100 high loses 10 at the top and 10 at the bottom; its width stays whole.
engine::Rect StatusChip::touchArea() const {
    engine::Rect area = m_frame->getBoundingBox();
    const float cut = area.height * (1 - kTouchedShare);
    area.y += cut / 2;
    area.height -= cut;
    return area;
}

engine::Point StatusChip::touchPoint() const {
    return m_frame->getBoundingBox().center();
}

// The slot takes up the right end of the chip.
bool StatusChip::coversSlot(const engine::Point& position) const {
    // For an area 150 wide this is the part from 100 to 150.
    engine::Rect area = touchArea();
    area.width /= 3;
    area.x += 2 * area.width;
    return area.contains(position);
}

void StatusChip::restartSlot() {
    m_slot->restart();
}

// Without a counter to point at, the request is meant for the gauge, and 0 is returned.
int StatusChip::keepShowing(int CharacterAbnormalState::*turns, int resisted) {
    if (turns) {
        return m_marks->keepShowing(*actor(), turns, resisted);
    }
    m_gauge->keepShowing(resisted);
    return 0;
}

void StatusChip::setGuided(bool isGuided) {
    // The picture itself serves as the flag, so repeated calls with the same value change nothing.
    if (isGuided == static_cast<bool>(m_guided)) {
        return;
    }
    if (isGuided) {
        const bool hasStages = SkillCharge(actor()->skill).stages().size() > 1;
        m_guided = addPicture(
            *m_frame, hasStages ? "quest_coop_effect_some_skill.png" : "quest_coop_effect.png",
            {77, 34}, 11);
    } else {
        removePart(m_guided);
    }
}

void StatusChip::showRewinding() {
    if (m_special) {
        m_special->showRewinding();
    }
}

void StatusChip::showTurning(bool isForward) {
    m_gauge->showTurning(m_run, isForward);
}

// Makes a new orb and leaves the member's slot as it is. The caller has to add it to a node.
engine::Node* StatusChip::createSlotOrb() const {
    return ChipSlot::createOrb(actor()->status.chanceSlot);
}

void StatusChip::tick() {
    const Actor* shown = actor();
    if (!shown) {
        return;
    }
    // The character changes his place first, then his chip follows.
    if (chipPlaceOf(*shown) != m_place && hasSettled(*shown)) {
        follow();
    }
    showFace(*shown);
    // Comes before mayBeTapped() is read below, because a tap that is still held makes it answer
    // no.
    sendHeldTap();
    const MemberChoice* const choice = choiceOfMembers();
    const bool isChoosing = choice;
    const bool mayBeChosen = isChoosing && choice->mayChoose(*shown);
    // A bind that can end trembles instead.
    const bool endsBinds = isChoosing && choice->endsBinds();
    const bool isOffered = mayBeChosen && !endsBinds;
    // Read once, so that the parts updated below agree within this tick.
    const bool mayBeTapped = this->mayBeTapped();
    m_gauge->update(m_run, *shown, mayBeTapped && m_run.battle->allStopped(Team::Allies),
                    isOffered);
    m_captain->update(*m_run.battle, *shown, mayBeTapped);
    const BattleField& field = this->field();
    m_type->update(field, *shown);
    m_subType->update(field, *shown);
    m_states->update(*m_run.battle, *shown, m_run.logic->mayPlayerAct());
    m_marks->update(m_run, *shown, m_states->isTakingForm());
    // Moving slots and the party panel concern the own side, so the partner's chips look for
    // neither.
    const auto* const moving = m_isPartners ? nullptr : m_run.elements->find<SlotChoice>();
    const auto* const panel = m_isPartners ? nullptr : m_run.elements->find<PartyPanel>();
    const bool isLit = panel && panel->lightsUp(*shown);
    m_slot->update(field, *shown, m_isPartners || mayBeTapped || moving || isLit);
    // A spinning slot keeps one hold on Wait::Slots, taken when it starts and given back when it
    // stops. The partner's slots hold nothing up.
    if (m_isPartners || !m_slot->isSpinning()) {
        m_draw.reset();
    } else if (!m_draw) {
        m_draw = m_run.waits->hold(Wait::Slots);
    }
    // The slot is offered if the member may give it away; the second value tells that it hangs at
    // the finger at this moment.
    m_slot->offer(moving && mayGiveSlot(*shown), moving && moving->isMoving(*shown));
    // A toy that strikes by itself may end the turn.
    const bool strikesByItself = shown->uniqueAbnormalState.toyTurns > 0 && mayStrike(*shown);
    m_actions->update(*m_run.battle, *shown, mayBeTapped, strikesByItself);
    if (m_forms) {
        m_forms->setVisible(!mayExchangeSkills(*shown));
    }
    if (m_special) {
        m_special->update(*shown);
    }
    if (m_power) {
        m_power->update(m_run, *shown, m_frame->getPosition());
    }
    // The chip may become unusable under a resting finger, for example when a toy falls due. The
    // touch is then dropped, and its release does nothing.
    if (m_finger && !mayBeExplained() && !choiceOfMembers()) {
        letGo();
    }
    m_hold->tick();
    // The guides are moved on from here: one with a speed of 2 advances two frames a tick.
    for (const auto& [guide, speed] : m_guides) {
        for (int frame = 0; frame < speed; ++frame) {
            guide->next();
        }
    }
    showUsedSlot();
    pulse(isOffered);
    m_marks->letBindTremble(endsBinds);
    const bool isOpen = m_isPartners ? isFree(*shown) : mayBeTapped;
    const bool isMoving = m_ticksMoving > 0;
    // Takes off 1 while there is something left and 0 after that, so the count stops at 0.
    m_ticksMoving -= isMoving;
    // A chip that is changing places stays lit. During a choice, being eligible decides; otherwise
    // being usable or lit by the panel does.
    dim(!isMoving && (isChoosing ? !mayBeChosen : !isOpen && !isLit));
}

void StatusChip::showUsedSlot() {
    // Reading the flag clears it, so one used slot plays one effect.
    if (std::exchange(actor()->abnormalState.slotConsumeDisplayPending, false)) {
        // From the middle of the chip.
        constexpr engine::Point kSlot{53, 5.5f};
        m_run.elements->add<Effect>("slot_consum.ssd", m_frame->getPosition() + kSlot,
                                    ScreenDepth::ChipEffect);
    }
}

void StatusChip::pulse(bool isOpen) {
    // Acts on a change alone, as restarting the actions each tick would keep the pulse at its
    // beginning.
    if (std::exchange(m_isPulsing, isOpen) == isOpen) {
        return;
    }
    // The actions may stop halfway through a pulse, so the scale has to be put back by hand.
    m_frame->stopAllActions();
    m_frame->setScale(1);
    if (isOpen) {
        // The first pulse is meant to catch the eye.
        m_frame->runAction(engine::Sequence::create(
            {engine::ScaleTo::create(0.2f, 1.1f), engine::ScaleTo::create(0.2f, 1),
             engine::Delay::create(0.8f),
             engine::Call::createWithNode(UIAnimation::expansionRepeatForever)}));
    }
}

void StatusChip::follow() {
    const int place = chipPlaceOf(*actor());
    if (place == m_place) {
        return;
    }
    m_frame->setPosition(frameAt(place).getCenterPoint());
    // When the captains return to their places, there is no smoke.
    if (std::exchange(m_place, place) < 0 || field().status.exchangeState < 0) {
        // Neither is there any for the first placement, where m_place was still negative.
        return;
    }
    const std::string line = "quest_effect_enemy_ai_line_";
    auto* const smoke = m_run.elements->add<Effect>(
        "quest_effect_enemy_ai_captain_change_ui.ssd", m_frame->getPosition(),
        ScreenDepth::ChipEffect,
        RZSSTextureChangeData{
            {line + "empty.png", line + (actor()->parameter.isLeader ? "red.png" : "blue.png")}});
    smoke->hold(Wait::Exchange);
    // One tick for each frame of the smoke, during which tick() does not dim the chip.
    m_ticksMoving = smoke->frames();
}

bool StatusChip::hasSettled(const Actor& actor) const {
    const CharacterScElm* const character = m_run.elements->character(actor);
    // A member without a character on the screen counts as settled; otherwise his chip would wait
    // for a movement that does not come.
    return !character || character->isIdle();
}

void StatusChip::playOverFace(const char* file, const RZSSTextureChangeData& changes) {
    constexpr engine::Point kFromMiddle{10, -2.5f};
    m_run.elements->add<Effect>(file, m_frame->getPosition() + kFromMiddle, ScreenDepth::ChipEffect,
                                changes);
}

void StatusChip::exchangeFace() {
    // A copy, because change() overwrites m_faceFile, while the animation needs the old face as
    // well as the new one.
    const std::string before = m_faceFile;
    if (change(*m_face, m_faceFile, faceOf(*m_run.battle, *actor()))) {
        const std::string place = "quest_multiplecharacter_chara_dummy_";
        playOverFace("quest_multiplecharacter_change_chara_anime_1.ssd",
                     {{place + "1.png", before}, {place + "2.png", m_faceFile}});
        playOverFace("quest_multiplecharacter_change_ui_1_anime_1.ssd");
    }
}

void StatusChip::flashForSkill() {
    m_run.elements->add<Flash>(*m_frame);
}

void StatusChip::showFace(const Actor& actor) {
    const std::string face = faceOf(*m_run.battle, actor);
    const bool isNew = face != m_faceFile;
    // A member who turns into a toy gets his new face at once, with the animation. Other changes
    // wait until the character has settled, and the name keeps differing until then, so a later
    // tick catches up.
    if (isNew && actor.uniqueAbnormalState.toyTurns > 0) {
        exchangeFace();
    } else if (isNew && hasSettled(actor)) {
        change(*m_face, m_faceFile, face);
    }
    change(*m_attribute, m_attributeFile, iconOf(actor.attributeInForce()));
}

// Darkening happens in one step, while lighting up takes several: from 53 it needs nine ticks of
// 24 to reach 255, from 128 six.
void StatusChip::dim(bool isDim) {
    constexpr int kStep = 24;
    // While slots are moved, all of them have to be seen.
    const int next = !isDim                               ? std::min(255, m_brightness + kStep)
                     : m_run.elements->find<SlotChoice>() ? 128
                                                          : 53;
    // Stands before the early return, so this gauge is told the level even when it has not
    // changed.
    if (m_power) {
        m_power->dim(m_run, *actor(), next);
    }
    if (std::exchange(m_brightness, next) == next) {
        return;
    }
    const auto level = static_cast<uint8_t>(next);
    const engine::Color3 grey{level, level, level};
    for (engine::Sprite* sprite :
         {m_frame.get(), m_face.get(), m_attributeFrame.get(), m_attribute.get()}) {
        sprite->setColor(grey);
    }
    m_gauge->setColor(grey);
    m_captain->setColor(grey);
    m_type->setColor(grey);
    m_subType->setColor(grey);
    m_marks->setColor(grey);
    m_states->setColor(grey);
    if (m_forms) {
        m_forms->setColor(grey);
    }
    if (m_special) {
        m_special->setColor(grey);
    }
}

bool StatusChip::message(const Message& message) {
    if (hasEnded()) {
        return false;
    }
    switch (message.kind) {
    case Message::Kind::Began: return touch(message);
    case Message::Kind::Ended:
    case Message::Kind::Cancelled:
        // With no finger on the chip m_finger is empty and equals none, so releases that began
        // elsewhere are passed on.
        if (m_finger != message.finger) {
            return false;
        }
        // Done first, so that release() finds the frame at its normal scale. m_isExplained is left
        // alone, because release() still has to read it.
        letGo();
        if (message.kind == Message::Kind::Ended) {
            release(message.position);
        }
        // In the partner's turn two taps skip what plays, so the tap goes on.
        return !isOnlyRead();
    case Message::Kind::Moved:
        if (m_finger == message.finger) {
            m_hold->message(message);
        }
        return m_finger == message.finger;
    default: return false;
    }
}

// Begins a touch or strikes at once. While the allies stand still the finger is kept, as it may
// turn into a swipe or a long press, and release() decides. A running choice is handled the same
// way at any time, but without the long press. The finger of the auto play does not wait for a
// release unless members are being chosen.
bool StatusChip::touch(const Message& message) {
    const Actor* const shown = actor();
    const bool isChoosing = choiceOfMembers();
    const RushRun& rush = m_run.battle->evaluators.rushRun;
    // Whoever goes on with a rush next can be tapped anywhere on the screen.
    const bool isNextOfRush = shown && rush.isRunning && rush.next.get() == shown;
    // One finger at a time: a second one is refused while the first rests here.
    if (m_finger || !shown || !(isChoosing || mayBeExplained()) ||
        !(isNextOfRush || touchArea().contains(message.position))) {
        return false;
    }
    if (isChoosing ||
        (m_run.battle->allStopped(Team::Allies) && message.finger != Message::AUTO_PLAY)) {
        m_finger = message.finger;
        m_isExplained = false;
        if (!isChoosing) {
            m_hold->message(message);
        }
        m_frame->setScale(kPressedScale);
    } else {
        // The others are striking already: every moment counts.
        press();
    }
    return true;
}

void StatusChip::letGo() {
    m_finger.reset();
    m_hold->letGo();
    m_frame->setScale(1);
}

// A choice that is over counts as none, even if its element can still be found.
MemberChoice* StatusChip::choiceOfMembers() const {
    auto* const choice = m_isPartners ? nullptr : m_run.elements->find<MemberChoice>();
    return choice && !choice->isOver() ? choice : nullptr;
}

void StatusChip::explain() {
    const Actor* const shown = actor();
    // Set before anything can return, so that the release after a long press is no tap even if
    // there was nothing to show.
    m_isExplained = true;
    // Silence hides the explanation on the own side; the partner's members are explained
    // regardless.
    if (!shown || (!m_isPartners && shown->abnormalState.silenceTurns > 0)) {
        return;
    }
    if (shown->hasSkill) {
        m_run.elements->add<SkillWindow>(*shown);
    }
    // The guides show what the player could do now, so a chip that can just be read gets the
    // window alone.
    if (!mayBeTapped()) {
        return;
    }
    std::vector<ActionGuide> guides = guidesOf(*m_run.battle, *shown);
    // The swipe for the skill is added when at least one charge is ready and no bind lies on it.
    if (SkillCharge(shown->skill).isReady() && shown->abnormalState.skillBindTurns <= 0) {
        guides.push_back(
            {shown->isActionSkill ? "special_action_swipe.ssd" : "special_attack_swipe.ssd",
             {},
             2});
    }
    const engine::Size& size = m_frame->getContentSize();
    const engine::Point middle{size.width / 2, size.height / 2};
    for (const ActionGuide& guide : guides) {
        // The offsets count from the middle of the frame. A guide that cannot be made is left out,
        // and the others grow from 0.4 to full size.
        if (RZSSPlayer* player = addAnimation(*m_frame, guide.file, 0, middle + guide.offset, 54)) {
            constexpr float kSmall = 0.4f;
            player->setScale(kSmall);
            player->runAction(engine::ScaleTo::create(0.1f, 1));
            m_guides.emplace_back(player, guide.speed);
        }
    }
}

void StatusChip::endExplanation() {
    // This closes all skill windows on the screen, not just the one that this chip has opened.
    for (SkillWindow* window : m_run.elements->all<SkillWindow>()) {
        window->end();
    }
    // The list is emptied as it is taken, so a second call finds no guides to remove.
    for (const auto& [guide, speed] : std::exchange(m_guides, {})) {
        guide->removeFromParent();
    }
}

// A tap takes one of three ways: it goes on with a running rush, it is held for a fortress that
// has not settled, or it becomes an attack.
void StatusChip::press() {
    // Asked again because touch() also lets through chips that can just be read, and those must
    // not strike.
    if (!mayBeTapped()) {
        return;
    }
    if (isRushGoingOn(*m_run.battle)) {
        m_run.taps->goOnRushing(actor());
    } else if (isFortress(*m_run.battle, *actor()) && !hasSettled(*actor())) {
        m_isTapHeld = true;
        showTapOnChip(m_run, *this, Timing::None);
    } else {
        m_run.taps->attack(*actor());
    }
}

// The tick has made sure that the member exists before it calls this.
void StatusChip::sendHeldTap() {
    const Actor& fortress = *actor();
    // The tap is given up when the player's turn is over, the member is no fortress any more or no
    // enemy is left standing.
    m_isTapHeld = m_isTapHeld && m_run.logic->mainState() == DirectorState::PlayerTurn &&
                  isFortress(*m_run.battle, fortress) &&
                  m_run.battle->field.enemies.find(&Actor::isStanding);
    if (m_isTapHeld && hasSettled(fortress) && m_run.logic->mayPlayerAct() &&
        mayFollowRush(*m_run.battle, fortress)) {
        // Has to be cleared first, since mayStrike(), which mayBeTapped() asks, refuses while a
        // tap is held.
        m_isTapHeld = false;
        // The tap stays held if another one came just before it, or a rush still goes on.
        m_isTapHeld = mayBeTapped() && !m_run.taps->attack(*actor());
    }
}

void StatusChip::release(const engine::Point& position) {
    // A choice takes the release for itself: off the chip it chooses nobody, and swipes have no
    // effect.
    if (MemberChoice* const choice = choiceOfMembers()) {
        if (touchArea().contains(position)) {
            choice->choose(*actor());
        }
        return;
    }
    // Somebody else may have been tapped meanwhile.
    if (!mayBeTapped() || !m_run.battle->allStopped(Team::Allies)) {
        return;
    }
    // Height alone counts, not the way to the side. Off the chip, 60 up uses the skill, and 30
    // down uses the special action in row 3 but does nothing in rows 1 and 2, where it takes more
    // than 50.
    const float up = position.y - touchPoint().y;
    // Below the lowest row there is little room.
    const float down = actor()->transform.row == 3 ? kShortSwipe : kSwipe;
    // After an explanation a release on the chip goes on to the swipe checks instead of striking.
    if (touchArea().contains(position) && !m_isExplained) {
        press();
    } else if (up > kSwipe) {
        m_run.taps->skill(*actor());
    } else if (up < -down) {
        m_run.taps->specialAction(*actor());
    }
}

EmptyChip::EmptyChip(BattleRun& run, int place) : BaseScreenElement(run) {
    // The same level that dim() gives to a member who cannot be used.
    constexpr uint8_t kGrey = 53;
    engine::Sprite* frame = UtilityForLayout::safeCreateForCCSprite("quest_frame_base_blank.png");
    frame->setPosition(frameAt(place).getCenterPoint());
    frame->setColor({kGrey, kGrey, kGrey});
    // The parameter hides the method of the same name, so the call has to go through this.
    this->place(frame, ScreenDepth::BlankChip);
}

}  // namespace Quest

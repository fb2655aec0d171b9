#pragma once

#include <optional>

#include "battle/bars/CaptainMark.h"
#include "battle/bars/ChipActions.h"
#include "battle/bars/ChipGauge.h"
#include "battle/bars/ChipMarks.h"
#include "battle/bars/ChipSlot.h"
#include "battle/bars/ChipStates.h"
#include "battle/bars/PowerGauge.h"
#include "battle/bars/SpecialGauge.h"
#include "battle/bars/TypeMark.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/HeldPress.h"
#include "battle/run/Waits.h"

namespace Quest {

class Actor;
class MemberChoice;
struct BattleField;
struct CharacterAbnormalState;

// Stands for a member of the party: a tap lets it attack, a swipe up lets it use its skill.
class StatusChip : public BaseScreenElement {
public:
    // The place is that of a chip on the screen. The partner's characters can only be looked at.
    StatusChip(BattleRun& run, int slotIndex, bool isPartners = false);
    ~StatusChip() override;

    // The chip in that place, or null.
    static StatusChip* at(const BattleRun& run, int slotIndex);

    // Who stands behind it now, or null.
    Actor* actor() const;
    bool mayBeTapped() const;
    engine::Point touchPoint() const;
    engine::Node* node() const { return m_node.get(); }
    bool covers(const engine::Point& position) const { return touchArea().contains(position); }
    bool coversSlot(const engine::Point& position) const;
    // It was tapped, and its member sets out a little later.
    bool holdsTap() const { return m_isTapHeld; }
    // Its slot was drawn anew.
    void restartSlot();
    // A cooperation leads over this chip now.
    void setGuided(bool isGuided);
    // An effect has set its skill forward or back.
    void showTurning(bool isForward);
    // An enemy has wound back what its other skill was charged with.
    void showRewinding();
    // So many turns of what was to hinder its member were resisted; they show until that is seen.
    // Without a counter they are those that its skill was set back. Answers in how many ticks their
    // number does.
    int keepShowing(int CharacterAbnormalState::*turns, int resisted);
    // Goes to where its member stands now, since captains can change places.
    void follow();
    // Shows that another character, or a toy, takes its member's place.
    void exchangeFace();
    // Lights up as somebody who was called in another one's place uses his skill.
    void flashForSkill();
    // A copy of the slot, to be moved by a finger.
    engine::Node* createSlotOrb() const;

    void tick() override;
    bool message(const Message& message) override;

private:
    BattleField& field() const;
    // Its member can still strike in this turn, if only by itself, as toys do.
    bool mayStrike(const Actor& member) const;
    // The chip is the partner's, or it is his turn: it can't be used, only read.
    bool isOnlyRead() const;
    // What its skill does may be read.
    bool mayBeExplained() const;
    bool touch(const Message& message);
    void letGo();
    // The player chooses some of the party now; null else.
    MemberChoice* choiceOfMembers() const;
    void press();
    void sendHeldTap();
    void playOverFace(const char* file, const RZSSTextureChangeData& changes = {});
    void release(const engine::Point& position);
    // What its skill does, and how it is used.
    void explain();
    void endExplanation();
    engine::Rect touchArea() const;
    // Its skill has used up the slot.
    void showUsedSlot();
    // While the player can choose it.
    void pulse(bool isOpen);
    void showFace(const Actor& actor);
    // Its character on the field has done all that it was told.
    bool hasSettled(const Actor& actor) const;
    void dim(bool isDim);

    // The original place of its member, who may stand elsewhere by now.
    int m_owner = -1;
    bool m_isPartners;
    // Where on the screen it lies; below 0 until it was first put there.
    int m_place = -1;
    // A finger that rests on it until it says what it wants.
    std::optional<int> m_finger;
    std::optional<HeldPress> m_hold;
    // It has been held: letting it go is no tap any more.
    bool m_isExplained = false;
    // The fortress was tapped while it moved aside: that counts once it stands.
    bool m_isTapHeld = false;
    // Show gestures while the chip is held, each with its frames in a tick.
    std::vector<std::pair<RZSSPlayer*, int>> m_guides;

    engine::Ref<engine::Sprite> m_frame;
    engine::Ref<engine::Sprite> m_face;
    engine::Ref<engine::Sprite> m_attributeFrame;
    engine::Ref<engine::Sprite> m_attribute;
    // Under the face while a cooperation leads here.
    engine::Ref<engine::Sprite> m_guided;
    // Only for a member who can change into others.
    engine::Ref<engine::Sprite> m_forms;
    std::string m_faceFile;
    std::string m_attributeFile;
    std::optional<ChipGauge> m_gauge;
    std::optional<CaptainMark> m_captain;
    std::optional<TypeMark> m_type;
    std::optional<TypeMark> m_subType;
    std::optional<ChipMarks> m_marks;
    std::optional<ChipStates> m_states;
    std::optional<ChipSlot> m_slot;
    // Held while the slot is drawn.
    Waits::Hold m_draw;
    std::optional<ChipActions> m_actions;
    std::optional<SpecialGauge> m_special;
    std::optional<PowerGauge> m_power;
    int m_brightness = 0;
    bool m_isPulsing = false;
    // Ticks for which it stays bright, as it is seen to have moved.
    int m_ticksMoving = 0;
};

// The dark frame of a place that nobody takes; places count from the top left, row by row.
class EmptyChip : public BaseScreenElement {
public:
    EmptyChip(BattleRun& run, int place);
    void tick() override {}
};

// The place on the screen that belongs to a cell of the formation.
int chipPlaceOf(const Actor& actor);

}  // namespace Quest

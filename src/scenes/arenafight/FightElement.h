#pragma once

#include "engine/Node.h"
#include "framework/core/WeakPointer.h"

namespace arenafight {

class FightView;

// One thing that is seen in a fight. The FightView owns it and drives it.
class FightElement : public WeakTarget {
public:
    explicit FightElement(FightView& view) : m_view(view) {}
    // Its node goes, too.
    virtual ~FightElement();
    FightElement(const FightElement&) = delete;
    FightElement& operator=(const FightElement&) = delete;

    // While a skill is shown, others stand still and are hidden.
    void tick();
    virtual bool goesOnDuringSkills() const { return false; }

    // Goes at the end of this tick.
    void end() { m_hasEnded = true; }
    bool hasEnded() const { return m_hasEnded; }

protected:
    virtual void move() = 0;
    // Makes it the element's own node, on the field or before everything that moves with it.
    void placeOnField(engine::Node* node, int depth);
    void placeOnPanel(engine::Node* node, int depth);

    FightView& m_view;
    engine::Ref<engine::Node> m_node;

private:
    bool m_hasEnded = false;
};

// How far things lie in front on the field; figures lie between them, by their height.
namespace depth {
constexpr int EMPHASIS = 90;
constexpr int SHADOW = 100;
constexpr int BEHIND_FIGURES = 400;
constexpr int FIGURES = 500;
constexpr int FALL = 981;
constexpr int GUARD = 982;
constexpr int FLASH = 983;
constexpr int BAR = 984;
constexpr int SPARK = 986;
constexpr int LIFT = 2000;
constexpr int EFFECT = 2982;
constexpr int SIGN = 2983;
constexpr int WORD = 2986;
constexpr int HARM = 2987;
constexpr int BALLOON = 2990;
constexpr int HEALING = 2993;
}  // namespace depth

}  // namespace arenafight

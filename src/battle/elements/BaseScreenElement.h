#pragma once

#include "battle/elements/Depths.h"
#include "battle/elements/Message.h"
#include "engine/Node.h"

namespace Quest {

class BattleRun;

// One thing that is seen in the battle. The ScreenElementManager owns it and drives it.
class BaseScreenElement : public WeakTarget {
public:
    explicit BaseScreenElement(BattleRun& run) : m_run(run) {}
    // Its node goes, too.
    virtual ~BaseScreenElement();
    BaseScreenElement(const BaseScreenElement&) = delete;
    BaseScreenElement& operator=(const BaseScreenElement&) = delete;

    virtual void tick() = 0;
    // True: nobody else gets it. Who isn't visible gets none.
    virtual bool message(const Message& message) { return false; }
    // While one does, frames that come late run a single tick.
    virtual bool showsEveryFrame() const { return false; }

    // Goes at the end of this tick.
    void end() { m_hasEnded = true; }
    bool hasEnded() const { return m_hasEnded; }

    bool isVisible() const { return m_isVisible; }
    void setVisible(bool isVisible);

protected:
    // Makes it the element's own node, in the layer that the depth belongs to.
    void place(engine::Node* node, FieldDepth depth);
    void place(engine::Node* node, ScreenDepth depth);

    BattleRun& m_run;
    engine::Ref<engine::Node> m_node;

private:
    void placeIn(engine::Node& layer, engine::Node* node, int depth);

    bool m_isVisible = true;
    bool m_hasEnded = false;
};

}  // namespace Quest

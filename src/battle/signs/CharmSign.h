#pragma once

#include "engine/Node.h"

class RZSSPlayer;

namespace engine {
class AtlasLabel;
}

namespace Quest {

class Actor;

// In place of the turns until a charmed enemy acts: for how long it stays charmed, or for how long
// nothing can free it.
class CharmSign {
public:
    explicit CharmSign(engine::Node& parent);

    void update(const Actor& enemy);
    // While it is shown the enemy's turns aren't.
    bool isShown() const { return m_face != Face::None; }
    bool isLocked() const { return m_face == Face::Lock; }
    // What a finger touches.
    engine::Node& node() const { return *m_node; }

private:
    enum class Face { None, Charm, Lock };
    enum class Stage { Coming, Staying, Breaking };
    void show(Face face, Stage stage);
    void write(int turns);
    void showGrowth(int turns);

    engine::Ref<engine::Node> m_node;
    Face m_face = Face::None;
    Stage m_stage = Stage::Coming;
    int m_turns = 0;
    int m_charm = 0;
    // Children; null while there is nothing of theirs.
    RZSSPlayer* m_player = nullptr;
    engine::AtlasLabel* m_number = nullptr;
    RZSSPlayer* m_growth = nullptr;
    engine::AtlasLabel* m_grown = nullptr;
};

}  // namespace Quest

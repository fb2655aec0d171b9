#pragma once

#include <map>
#include <string>

#include "battle/data/Codes.h"
#include "engine/Geometry.h"
#include "engine/Node.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/ShakeNode.h"

namespace Quest {

class Actor;
struct Battle;

// The animations of a character, each loaded when it is first shown.
class CharacterMotions {
public:
    // For toys the battle tells how they look.
    explicit CharacterMotions(const Actor& actor, const Battle* battle = nullptr)
        : m_actor(actor), m_battle(battle), m_node(engine::Node::create()) {}

    // Holds them all.
    engine::Node* node() const { return m_node; }

    // From its first frame. Without such an animation the present one stays.
    void show(Motion motion, bool repeats);
    // The character looks like another: all are loaded anew. Of a combined party each member looks
    // like the one figure. Hands out what was shown, unless there is no such look and the old one
    // stays.
    engine::Ref<RZSSPlayer> reload(const Actor* figure = nullptr);
    // The figure has several ways to attack.
    void strikeAs(const std::string& strike);
    // Hands out the animation of a motion; null if that is the one shown now.
    engine::Ref<RZSSPlayer> release(Motion motion);
    // One frame on, unless it was told to stay where it is.
    void next();
    void stay() { m_stays = true; }
    // The frame of the present animation; another character of the same build can keep step.
    int frame() const;
    void keepStep(int frame);
    void goToTag(const char* tag);
    // What was shown last has come to its end; a missing animation at once.
    bool isOver() const;
    // The present frame carries a mark that begins so.
    bool hasMark(std::string_view beginning) const;
    // Where a part whose name begins so stands in the present frame.
    engine::Point offsetOf(std::string_view part) const;
    // The file of a motion, or of what belongs to one, as a backdrop.
    std::string fileOf(const std::string& name) const;

    // Moves, sizes and turns what is shown to where the actor stands.
    void followActor();
    void setOpacity(int opacity);
    // Until the next motion.
    void lean(float degrees);
    void shake(int strength);

private:
    RZSSPlayer* load(Motion motion);

    const Actor& m_actor;
    const Battle* m_battle;
    const Actor* m_figure = nullptr;
    std::string m_strike;
    engine::Ref<engine::Node> m_node;
    std::map<Motion, RZSSPlayer*> m_players;  // null: there is none
    RZSSPlayer* m_shown = nullptr;
    bool m_isMissing = true;
    bool m_stays = false;
    ShakeNode m_shake;
};

}  // namespace Quest

#pragma once

#include "engine/Node.h"

class RZNormalScene;
class RZSSPlayer;

// The figure that leads to the errands. It has a mark when there are new ones, and a finger points
// at it for beginners.
class ErrandMascot : public engine::Node {
public:
    // On maps it speaks; among the quests of the island it has less room.
    enum class Place { Home, WorldMap, Island };

    // Null while errands are switched off.
    static ErrandMascot* create(RZNormalScene& screen, Place place);
    bool init(RZNormalScene& screen, Place place);
    using Node::init;

    // The player may have seen the errands meanwhile.
    void onEnter() override;

private:
    RZSSPlayer* play(const char* file, const engine::Point& position, float scale);
    void pointAtIt(float);
    void pressed();
    void addInvitation();
    void addTimeToEnter();

    RZNormalScene* m_screen = nullptr;
    // Children.
    RZSSPlayer* m_newMark = nullptr;
    RZSSPlayer* m_finger = nullptr;  // only for beginners
    engine::Node* m_invitation = nullptr;
};

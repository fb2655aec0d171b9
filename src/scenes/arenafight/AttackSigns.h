#pragma once

#include "arenafight/data/Teams.h"
#include "scenes/arenafight/FightElement.h"
#include "ui/animation/RZSSPlayer.h"

namespace engine {
class Sprite;
}

namespace arenafight {

// Light under an attacker, under whom he attacks, and between them.
class AttackLight : public FightElement {
public:
    AttackLight(FightView& view, FighterId attacker, FighterId target);
    // It stays behind a captain's skill, but dim.
    bool goesOnDuringSkills() const override;

private:
    void move() override;

    FighterId m_attacker;
    FighterId m_target;
    // Children of the node.
    engine::Sprite* m_underAttacker;
    engine::Sprite* m_underTarget;
    engine::Sprite* m_band;
    int m_opacity = 0;
};

enum class AttackWord { Critical, Miss, Guard };

// Tells beside a bar how an attack went.
class AttackWordSign : public FightElement {
public:
    // Beside the owner's bar, for as long as the attacker strikes; they may be the same.
    AttackWordSign(FightView& view, FighterId owner, FighterId attacker, AttackWord word);

private:
    void move() override;

    FighterId m_owner;
    FighterId m_attacker;
    engine::Point m_offset;
    AttackWord m_word;
    float m_slide = 0;
    RZSSPlayer* m_player;  // a child of the node
};

// The name of what somebody does, in a balloon over him.
class ActBalloon : public FightElement {
public:
    ActBalloon(FightView& view, FighterId id, const std::string& text,
               const std::string& icon = {});
    // It goes on during skills, but unseen.
    bool goesOnDuringSkills() const override { return true; }

private:
    void move() override;

    FighterId m_id;
    int m_motion;           // the one that is named
    RZSSPlayer* m_balloon;  // children of the node
    engine::Node* m_text;
};

}  // namespace arenafight

#pragma once

#include "data/deck/ArenaDeck.h"
#include "engine/Node.h"
#include "text/FontCodes.h"

class ArenaRules;
class RZCharacterIconSprite;
namespace rzlayout {
class Layout;
}

// A place of an arena crew with its member, as editors show it. It stands where the layouts have
// it, in a parent at the origin of the screen.
class ArenaMember : public engine::Node {
public:
    // What a place tells: figures known from quests, or what only the arena has.
    enum class Figures { Usual, Arena };

    static ArenaMember* create(const DeckCharacter& member, ArenaKind kind, int place,
                               const ArenaRules& rules, Figures figures);
    // Of a party, whose three crews share the screen: only the icon. Places count through all.
    static ArenaMember* createSmall(const DeckCharacter& member, int place,
                                    bool showsLimitBreaks = true);
    // Somebody whom the opponent doesn't show.
    static ArenaMember* createSecret(int place);
    bool init(const DeckCharacter& member);
    using Node::init;

    // An empty place has an icon, too.
    RZCharacterIconSprite* getIcon() const { return m_icon; }
    void addLeaderMark();

private:
    void addFigures(ArenaKind kind, int place, const ArenaRules& rules, Figures figures);
    // Without a member the icon is that of "nobody".
    void addSmall(int place, int nobody, bool showsLimitBreaks);
    void addIcon(const rzlayout::Layout& place, int nobody, bool showsLimitBreaks = true);

    DeckCharacter m_member;
    // Children.
    engine::Node* m_frame = nullptr;
    RZCharacterIconSprite* m_icon = nullptr;
};

// What the player has made of somebody, for crews of the arena.
void addGrowthMarks(RZCharacterIconSprite& icon, bool showsArenaLimitBreaks);
// Yellow where the rules make it stronger, blue where weaker.
FontCodes::FONT_COLOR getPowerColor(int plain, int withRules);
// Red where it costs too much.
FontCodes::FONT_COLOR getCostColor(const ArenaDeck& crew, ArenaKind kind);

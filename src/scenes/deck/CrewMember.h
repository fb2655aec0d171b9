#pragma once

#include "data/deck/DeckManager.h"
#include "engine/Node.h"

namespace rzlayout {
class Layout;
}
class RZCharacterIconSprite;

// A member of a crew for quests with his figures, and his supporter beside him, as editors show
// them. It stands where the layouts have it, in a parent at the origin of the screen.
class CrewMember : public engine::Node {
public:
    static CrewMember* create(const Deck& crew, int slot);
    bool init(const Deck& crew, int slot);
    using Node::init;

    // Where he is touched, on the screen.
    engine::Rect getArea() const;
    engine::Rect getSupporterArea() const;
    static const rzlayout::Layout& getSupporterPlace(DECK_FORMAT format, int slot);
    // Empty places have icons, too. Null for a supporter of the captain who leads both players.
    RZCharacterIconSprite* getIcon() const { return m_icon; }
    RZCharacterIconSprite* getSupporterIcon() const { return m_supporterIcon; }
    bool isEmpty() const { return m_isEmpty; }
    int getSlot() const { return m_slot; }

private:
    const rzlayout::Layout& getPlace() const;
    bool isCoopCaptain() const;
    void squeeze();
    engine::Rect toScreen(const engine::Rect& rect) const;
    void addFigures(const CharacterDataDetail& member, engine::Node* frame);
    void addIcon(const CharacterDataDetail& member);
    void addSupporter(const CharacterDataDetail* supporter);

    DECK_FORMAT m_format = DECK_FORMAT_NORMAL;
    int m_slot = 0;
    bool m_isEmpty = true;
    // Children.
    RZCharacterIconSprite* m_icon = nullptr;
    RZCharacterIconSprite* m_supporterIcon = nullptr;
};

#pragma once

#include <array>
#include <string>

#include "data/deck/Deck.h"
#include "scenes/arena/EventPlate.h"
#include "scenes/deck/CrewPage.h"

class OpponentPlate;
namespace rzlayout {
class Layout;
}

// A crew that fights, as lists and confirmations show it: its first member large, all as icons, and
// a few lines about it.
class FighterCard : public CrewPage {
public:
    // Where everything stands.
    struct Look {
        std::array<const rzlayout::Layout*, 8> places;
        const rzlayout::Layout* figure = nullptr;  // may be missing
        // Puts the figure behind its mask, whose anchor the next one is.
        std::function<engine::Node*(const std::string& picture)> createFigure = {};
        engine::Point anchor = {};
        engine::Size size;
    };
    static const Look& inList();
    static const Look& inListOfComputers();
    static const Look& beforeFight();
    // In the alliances' event, on a plate of its own.
    static const Look& onEventPlate(EventPlate::Side side);
    // In its mask; null without pictures.
    static engine::Node* createFigure(const Look& look, int characterId);

    struct Content {
        const Look* look = nullptr;
        // Below all else.
        std::function<engine::Node*()> createPlate = {};
        // From the back; the first lies behind the figure.
        std::vector<const rzlayout::Layout*> pictures = {};
        std::array<DeckCharacter, 8> members;
        bool showsArenaLimitBreaks = false;
        // The lines, from the lowest on, and where they stand.
        int lines = 2;
        const rzlayout::Layout* linesPlace = nullptr;
        std::function<void(OpponentPlate& plate)> tell = {};
        // Adds what only this card has, over all else.
        std::function<void(FighterCard& card)> finish = {};
        std::function<void()> tap = {};
        std::function<void(const DeckCharacter& member)> hold = {};
    };
    static FighterCard* create(Content content);
    bool init(Content content);
    using CrewPage::init;

    // ---- for "finish" ----
    engine::Node* add(const rzlayout::Layout& picture);
    // For pictures whose layouts name the lower left corner, not the middle.
    engine::Node* addFromCorner(const rzlayout::Layout& picture);
    // A finger finds this area before the rest of the card.
    void addArea(Area area) { m_areas.insert(m_areas.begin(), std::move(area)); }
    bool isEmpty() const { return m_areas.empty(); }

protected:
    void build() override;
    engine::Point toOwnPlace(const engine::Point& point) const override;

private:
    void addFigure();
    void addMembers();

    Content m_content;
};

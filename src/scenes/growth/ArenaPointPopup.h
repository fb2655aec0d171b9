#pragma once

#include <climits>
#include <functional>
#include <memory>
#include <optional>

#include "data/character/CharacterDataDetail.h"
#include "data/growth/ArenaPointDivision.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace engine {
class ProgressTimer;
}
class RZCommonButton;
class RZLabelTTF;
class RZMenuItemSprite;
class RZNormalScene;

// Has the player divide the points that a power-up has brought for the arena. It can't be closed
// before he has decided, and then removes itself.
class ArenaPointPopup : public RZTouchStopLayer {
public:
    using Record = std::shared_ptr<const CharacterDataDetail>;
    using Chosen = std::function<void(const std::array<int, 3>& points)>;

    static ArenaPointPopup* create(RZNormalScene& screen, const Record& character, int points,
                                   Chosen chosen);
    bool init(RZNormalScene& screen, const Record& character, int points, Chosen chosen);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    void keyBackClicked() override;

private:
    // Points that count up to what has been given, with the gauge of their level.
    struct Counter {
        float points = 0;
        float perSecond = 0;
        // Children of the row.
        engine::ProgressTimer* gauge = nullptr;
        RZLabelTTF* label = nullptr;
        RZLabelTTF* given = nullptr;
        int level = INT_MAX;  // shown last
    };
    void addButtons();
    void addSkillButtons(int skill);
    engine::Point getPlace(int skill) const;
    void show();
    void addRow(int skill);
    void showPoints(int skill);
    void explain(int skill);
    // Plus and minus act when they are let go; held for long they repeat.
    void press(int skill, bool isMore);
    void repeat(float dt);
    void change();

    RZNormalScene* m_screen = nullptr;
    Record m_character;
    Chosen m_chosen;
    std::optional<ArenaPointDivision> m_division;
    std::pair<int, bool> m_pressed;
    float m_heldFor = 0;
    std::array<Counter, ArenaPointDivision::SKILLS> m_counters{};
    int m_fanfare = -1;
    // Children.
    engine::Node* m_window = nullptr;
    engine::Node* m_rows = nullptr;
    RZCommonButton* m_decide = nullptr;
    RZCommonButton* m_reset = nullptr;
    RZLabelTTF* m_left = nullptr;
    // The minus and plus buttons of each skill; null where the character lacks it.
    std::array<std::pair<RZMenuItemSprite*, RZMenuItemSprite*>, ArenaPointDivision::SKILLS>
        m_changes{};
};

#pragma once

#include <functional>
#include <vector>

#include "data/trail/TrailRun.h"
#include "framework/core/WeakPointer.h"
#include "scenes/trail/TrailHead.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZCommonButton;
class RZNormalScene;
class RZLabelAtlas;
namespace engine {
class Sprite;
}

// Somebody speaks, then cards lie before the player, among which he chooses.
class TrailCards : public RZTouchStopLayer {
public:
    // Popups come before the cards and the map's buttons, which are touched also beside cards.
    static constexpr int PRIORITY = TouchPriority::POPUP + 50;

    // Each calls once, with what was chosen; the layer stays for what comes of it.
    using Chosen = std::function<void(std::vector<int> indices)>;

    // What a grid gives, as the effects of friends allow.
    static TrailCards* createRewards(const TrailGrid& grid, const TrailChoice& choice,
                                     Chosen chosen);
    // The levels at which an enemy can be fought. Without a choice they are only looked at, and it
    // ends by the back button.
    static TrailCards* createLevels(RZNormalScene& screen, const TrailGrid& grid, bool canChoose,
                                    Chosen chosen);

    // Tells of an effect that is in force now, and calls after a tap. At once without its picture.
    static void announce(engine::Node& parent, const TrailEffect& effect, int picture,
                         std::function<void()> done);

    // Of a card on the screen, for what flies away from it.
    engine::Point getCardPlace(int index) const;
    // Whether the details of an enemy lie over the cards.
    bool isCovered() const { return m_details && m_details->isRunning(); }
    void keyBackClicked() override;

private:
    engine::Sprite* addBase();
    void open(const TrailHead::Content* head, std::function<void()> opened);
    engine::Sprite* addCard(const char* file, size_t index, size_t count);
    RZCommonButton* addButton(engine::Node& card, int index);
    void press(int index);
    void tellEffects(std::vector<TrailChoice::Announcement> effects);
    void end(std::vector<int> indices);

    Chosen m_chosen;
    size_t m_most = 1;
    std::vector<int> m_selected;
    // Children.
    engine::Sprite* m_base = nullptr;
    RZLabelAtlas* m_left = nullptr;  // how many may still be chosen
    std::vector<engine::Node*> m_cards;
    std::vector<RZCommonButton*> m_buttons;
    bool m_canLeave = false;
    WeakPointer<engine::Layer> m_details;  // on the screen
};

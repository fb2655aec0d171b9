#pragma once

#include <functional>
#include <map>

#include "data/world/WarpList.h"
#include "ui/widgets/RZTouchStopLayer.h"

class LTScrollView;

// The list that the compass opens over the sea: from any island in it the journey goes on at once.
class WarpMenu : public RZTouchStopLayer {
public:
    struct Events {
        std::function<void(const WarpCell& island)> chosen;  // it stays open
        std::function<void()> closed;
    };
    static WarpMenu* create(const std::vector<WarpTitle>& list, Events events);
    bool init(const std::vector<WarpTitle>& list, Events events);
    using RZTouchStopLayer::init;

    void close();
    // Null for what isn't in the list.
    engine::Node* findCell(int areaId) const;

    void update(float dt) override;
    void onExit() override;
    // A tap on the compass or beside the list closes it.
    void ccTouchEnded(engine::Touch* touch) override;
    void keyBackClicked() override;

private:
    // As the player does it, with its sound.
    void dismiss();

    static engine::Node* createCell(const WarpCell& island);

    Events m_events;
    bool m_isClosing = false;
    std::map<int, engine::Node*> m_cells;  // by area
    // Children.
    engine::Node* m_ground = nullptr;
    engine::Node* m_list = nullptr;
    LTScrollView* m_view = nullptr;
    engine::Node* m_content = nullptr;  // in the view
    // It opens where it was left.
    static inline float s_place = 1;
};

#pragma once

#include <functional>
#include <map>
#include <memory>

#include "data/trail/TrailMap.h"
#include "data/trail/TrailRun.h"
#include "ui/scroll/LTScrollView.h"

class TrailFigure;
class RZSSPlayer;

// The map of a trail as it scrolls: its grids, who stands there, and the crew on its way.
class TrailMapLayer : public engine::Layer, public lussetApp::ui::WNScrollEventListener {
public:
    struct Look {
        std::string ground = {};  // an animation, which moves with the grids
        int adventurer = 1;
        std::function<void(int grid)> tap;
        std::function<void(int grid)> hold;
        std::function<void(float offset)> scrolled;
    };

    static TrailMapLayer* create(std::shared_ptr<const TrailMap> map, Look look);
    bool init(std::shared_ptr<const TrailMap> map, Look look);
    using Layer::init;

    // ---- each calls at its end ----
    // From the boss back to the start, where the crew drops in.
    void showAll(std::function<void()> done);
    void walkTo(int grid, std::function<void()> done);
    // What stood there goes; a beaten enemy flies off.
    void leave(int grid, std::function<void()> done);

    // The crew stands there at once, without walking.
    void put(int grid);
    void jumpToGoal();
    // The ways on, while the player may choose one.
    void setChoosing(bool isChoosing);
    // The others of the column can't be reached any more.
    void closeOthers(int grid);
    void updateHunger(const TrailRun& run);
    engine::Point getPlace(int grid) const;
    engine::Point getPlaceOnScreen(int grid) const {
        return m_field->convertToWorldSpace(getPlace(grid));
    }
    // On the map, above all that moves there.
    void addEffect(engine::Node* effect, int grid);

    void update(float dt) override;
    void scrollViewDidScroll(lussetApp::ui::WNScrollView* view) override;

private:
    bool hasComeUp(int grid) const;
    struct Piece {
        engine::Node* tile = nullptr;
        engine::Node* content = nullptr;  // null when it is done
        TrailFigure* figure = nullptr;
        RZSSPlayer* thing = nullptr;  // where nobody stands
        // None where the crew can't get any more.
        std::vector<engine::Node*> marks;  // of a way there
        engine::Node* area = nullptr;      // that hears taps
    };

    void addGrid(const TrailGrid& grid);
    engine::Node* createContent(const TrailGrid& grid, Piece& piece);
    // Adds the marks of a way there, and what hears taps.
    void addMarks(const TrailGrid& grid, Piece& piece);
    void setTile(const TrailGrid& grid, const char* number);
    void lookAt(float x);

    std::shared_ptr<const TrailMap> m_map;
    Look m_look;
    std::map<int, Piece> m_pieces;
    int m_crewsGrid = 1;
    // The view glides to a grid.
    float m_glideLeft = 0;
    float m_goal = 0;
    // Children.
    LTScrollView* m_view = nullptr;
    engine::Node* m_field = nullptr;
    TrailFigure* m_crew = nullptr;
};

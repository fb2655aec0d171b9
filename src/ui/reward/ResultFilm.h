#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/animation/RZSSPlayer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZMenuItemSprite;

// Tells a result over the whole screen: texts and pictures follow the parts of an animation, and a
// button ends it, from its mark on.
class ResultFilm : public RZTouchStopLayer {
public:
    struct Guest {
        std::string part;
        engine::Node* node = nullptr;  // may be missing
        // From the middle of the part.
        engine::Point offset = {};
        // Only grows and turns with it, and stays there as seen from the film's middle.
        bool isFixed = false;
        // Shown only from this mark on.
        std::string mark = {};
    };
    struct Content {
        std::string file;
        engine::Point place = UtilityForKorvel::getGameWindowCenter();
        RZSSTextureChangeData pictures = {};
        std::vector<Guest> guests = {};
        // Things with places of their own, shown from a mark on; without one at once.
        std::vector<std::pair<std::string, engine::Node*>> extras = {};
        RZMenuItemSprite* button = nullptr;
        std::string buttonMark = "button_on";
    };

    // Null without its file or a button: then there is nothing to be seen, or no way on.
    static ResultFilm* create(const Content& content, std::function<void()> done);

    bool init(const Content& content, std::function<void()> done);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    void keyBackClicked() override;

private:
    void reveal(engine::Node* node, const std::string& mark);
    void watch(const std::string& mark);
    void reach(const std::string& mark);
    void finish();

    struct Follower {
        Guest guest;
        engine::Ref<engine::Node> node;
        bool isRevealed = true;
    };
    std::vector<Follower> m_followers;
    // What appears at marks: one mark may bring several nodes, but has only one action in the film.
    std::vector<std::pair<std::string, engine::Node*>> m_hidden;
    std::function<void()> m_done;
    RZSSPlayer* m_player = nullptr;  // a child
    engine::Node* m_menu = nullptr;  // a child, hidden until the button counts
};

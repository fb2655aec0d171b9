#pragma once

#include <functional>

#include "data/gacha/Drawn.h"
#include "engine/Layer.h"

class RZSSPlayer;
namespace rzlayout {
class Layout;
}

// What draws for friend points bring: a row of small ones that open one after the other, or a list
// with how many of each have come.
class GashaDrops : public engine::Layer {
public:
    struct Options {
        std::shared_ptr<const Drawn> drawn;
        int64_t pointPrice = 0;
        std::function<void(size_t index, std::function<void()> then)> presentNew;
        std::function<void()> finished;
    };
    static GashaDrops* create(const Options& options);
    bool init(const Options& options);
    using Layer::init;

    // The board for results, which grows downwards by so much; its head keeps its height.
    static engine::Node* createBoard(const rzlayout::Layout& place, float more);

    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch* touch) override;

private:
    struct Place {
        engine::Node* spot;
        RZSSPlayer* drop;    // in it, closed until its turn; null where the film is missing
        engine::Node* plus;  // likewise; null without plus points
    };
    void open(size_t index);
    void opened(size_t index);
    void addPoints();
    void addList();

    std::shared_ptr<const Drawn> m_drawn;
    int64_t m_pointPrice = 0;
    std::function<void(size_t, std::function<void()>)> m_presentNew;
    std::function<void()> m_finished;
    bool m_isOver = false;  // a tap leads on
    // Children.
    RZSSPlayer* m_flash = nullptr;  // before somebody new
    std::vector<Place> m_places;
};

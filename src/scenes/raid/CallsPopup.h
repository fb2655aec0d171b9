#pragma once

#include <functional>

#include "engine/Node.h"
#include "scenes/raid/RaidEntries.h"

class RaidScene;
class RZPopupWindow;

// Who calls for help against his boss, and on a second page the players with whom raids have bound
// this one.
class CallsPopup : public engine::Node {
public:
    // Over the raid's screen. The list stands at the call of that id, if there is one.
    static void show(RaidScene& screen, int64_t firstCall);

    bool init(RaidScene& screen, int64_t firstCall, const std::function<void()>& close);
    using Node::init;

private:
    void addFrame(const std::function<void()>& close);
    void open(bool isBonds);
    void addTabs();
    void press(bool isBonds);
    void showCalls();
    void showBonds();
    void showEmpty(const std::string& line, int64_t until);
    void explainFirst(float);
    void explain();

    RaidScene* m_screen = nullptr;
    std::vector<RaidCall> m_calls;
    std::vector<RaidBond> m_bonds;
    int64_t m_firstCall = 0;
    bool m_isBonds = false;
    // Children.
    RZPopupWindow* m_window = nullptr;
    engine::Node* m_page = nullptr;
};

#pragma once

#include <functional>

#include "scenes/raid/RaidNotice.h"
#include "scenes/raid/RaidVisit.h"

class QuestInfo;
class RaidScene;
namespace engine {
class Node;
}

// Tells the player how his own fight ended, and then what happened meanwhile, one after the other.
class RaidNews {
public:
    explicit RaidNews(RaidScene& screen) : m_screen(screen) {}

    // "done" gets whether there was anything.
    void begin(const RaidVisit& visit, std::function<void(bool hadNews)> done);

private:
    using Then = std::function<void()>;

    void showOwn(const RaidVisit& visit);
    void callForHelp(uint64_t userBossId);
    void next();
    void tell(const RaidNotice& notice);
    void show(const RaidNotice& notice);
    void showHelp(const RaidNotice& notice);
    void showFailedCall(const RaidNotice& notice);
    void showThanks(const RaidNotice& notice, size_t index);
    void close(const RaidNotice& notice);
    void thank(const RaidNotice& notice);

    void showCard(engine::Node* card, const Then& back);
    // The boss comes back stronger, if he still stands in the strip.
    void rise(const RaidCard& card, const Then& then);

    RaidScene& m_screen;
    std::function<void(bool)> m_done;
    bool m_hadNews = false;
};

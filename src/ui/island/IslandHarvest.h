#pragma once

#include "data/island/IslandCollector.h"

class RZNormalScene;
class RZSceneBase;

// Collects what the mining island has, over the screen that owns it: what would be lost, the
// requests, and what the player got.
class IslandHarvest {
public:
    // Whoever has to make room for characters first comes back to this screen.
    IslandHarvest(RZNormalScene& screen, std::function<RZSceneBase*()> comeBack,
                  std::function<void(const Collection&)> changed)
        : m_screen(screen), m_comeBack(std::move(comeBack)), m_changed(std::move(changed)) {}

    // "then" follows when something came, or nothing was there; "refused" when the player says no
    // to what would be lost.
    void collect(IslandCollector::Aim aim, int64_t facilityId, std::function<void()> then = {},
                 std::function<void()> refused = {});

    static constexpr int YES = 1;  // the tag of its button

private:
    using Aim = IslandCollector::Aim;

    void warn(Aim aim, std::vector<IslandCollector::Warning> warnings,
              const std::function<void()>& goOn, const std::function<void()>& refused);
    void send(Aim aim, const IslandCollector::Plan& plan, const std::function<void()>& then);
    void refetch(std::function<void()> then);
    void showResult(Aim aim, const Collection& collection, const std::function<void()>& then);

    RZNormalScene& m_screen;
    const std::function<RZSceneBase*()> m_comeBack;
    const std::function<void(const Collection&)> m_changed;
};

#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/FastDelegate.h"
#include "resources/ResourceType.h"

class HeldContainer;

// The downloaded resources that a screen, layer or popup shows, and a member of it. Others may hold
// the same ones: they stay readable until the last holder has gone. Main thread only.
class HeldResources : public WeakTarget {
public:
    HeldResources() = default;
    ~HeldResources();
    HeldResources(const HeldResources&) = delete;
    HeldResources& operator=(const HeldResources&) = delete;

    // These only note what the next load makes readable. False when there is none.
    bool add(RESOURCE_TYPE type);
    // Of one character, event and the like.
    bool add(RESOURCE_TYPE type, int64_t contentId);
    // The maps whose file names begin with a quest's prefix.
    bool addQuestMap(const std::string& prefix);
    // A movie that comes in parts, which must have been added or attached before.
    bool addMovie(const std::string& name);
    // Characters' pictures and the movies that belong to them.
    bool addMotionIllust(int64_t characterId);
    bool addImmersiveIllust(int64_t characterId);
    // A container that isn't in the list, read at once. A damaged one is deleted.
    bool addFile(const std::string& path);

    // Makes readable in the background what isn't yet, then tells once, whether or not all could be
    // had; at once when nothing is missing.
    void load(const FastDelegate0& done);
    // The same while the caller waits; false when something can't be had.
    bool loadNow();
    bool isComplete() const { return missing().empty(); }

    // Lets go of everything. Loads under way tell nobody.
    void clear();

private:
    using Containers = std::vector<std::shared_ptr<const HeldContainer>>;

    bool hold(const std::vector<std::string>& paths);
    void hold(std::shared_ptr<const HeldContainer> container);
    Containers missing() const;

    Containers m_containers;
    int m_generation = 0;  // of what is held, counted by clear()
};

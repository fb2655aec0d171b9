#pragma once

#include <memory>
#include <string>

// A container that somebody needs. Whoever holds it shares it with all others who do; the last one
// detaches it and drops its textures. Main thread only, but for attach().
class HeldContainer {
public:
    static std::shared_ptr<const HeldContainer> hold(const std::string& path);
    // One that is joined of its parts first; see JoinedFile.
    static std::shared_ptr<const HeldContainer> holdJoined(const std::string& name);
    static bool isHeld(const std::string& path);

    ~HeldContainer();
    HeldContainer(const HeldContainer&) = delete;
    HeldContainer& operator=(const HeldContainer&) = delete;

    const std::string& path() const { return m_path; }
    bool isAttached() const;
    // False when it isn't there or is damaged.
    bool attach() const;

private:
    HeldContainer(std::string path, std::string joinedName);
    static std::shared_ptr<const HeldContainer> hold(const std::string& path,
                                                     const std::string& joinedName);

    const std::string m_path;
    const std::string m_joinedName;  // empty when it comes in one piece
};

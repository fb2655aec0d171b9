#pragma once

#include <optional>

#include "ui/widgets/RZMenuItemSprite.h"

// Leads from the story's sea to the voyages, on which a lock hangs until they are open, and back.
class SeaModeButton : public RZMenuItemSprite {
public:
    static SeaModeButton* create(bool isVoyage);
    bool init(bool isVoyage);
    using RZMenuItemSprite::init;

    // In the window; nothing without a lock.
    std::optional<engine::Point> findLock() const;
    void unlock();

private:
    engine::Node* createLock() const;

    engine::Node* m_picture = nullptr;
    engine::Node* m_lock = nullptr;
};

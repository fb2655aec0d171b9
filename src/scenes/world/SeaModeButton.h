#pragma once

#include "ui/widgets/RZMenuItemSprite.h"

// Leads from the story's sea to the voyages, on which a lock hangs until they are open, and back.
class SeaModeButton : public RZMenuItemSprite {
public:
    static SeaModeButton* create(bool isVoyage);
    bool init(bool isVoyage);
    using RZMenuItemSprite::init;

    // Null once voyages are open.
    engine::Node* getLock() const { return m_lock; }
    void unlock();
    // Grey while it does nothing.
    void setFree(bool isFree);

private:
    engine::Node* m_picture = nullptr;
    engine::Node* m_lock = nullptr;
    bool m_isFree = true;
};

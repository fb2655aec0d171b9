#pragma once

#include <functional>
#include <optional>

#include "ui/frame/FooterOverlay.h"

// Slides the footer's menus in from the right and out again, over a dimmed screen. To open one
// while another stands closes that first.
class FooterOverlays {
public:
    explicit FooterOverlays(FooterMenu& footer) : m_footer(footer) {}

    // "then" is called once the menu stands, or at once when it doesn't open.
    void open(FOOTER_OVERLAY kind, std::function<void()> then = {});
    // False when there is none, or it stays.
    bool close();
    bool close(FOOTER_OVERLAY kind) { return isOpen(kind) && close(); }

    // One is open, or about to.
    bool isOpen() const { return m_open || m_pending; }
    bool isOpen(FOOTER_OVERLAY kind) const { return m_open && m_open->getKind() == kind; }
    bool isMoving() const { return m_isMoving; }
    // Null unless it was open before.
    FooterOverlay* get(FOOTER_OVERLAY kind) const { return m_overlays[kind]; }
    FooterOverlay* getOpen() const { return m_open; }

    // Called when the last one has closed.
    void setCloseCallback(std::function<void()> callback) { m_closed = std::move(callback); }

private:
    void slideIn(FOOTER_OVERLAY kind, std::function<void()> then);
    void hasOpened();
    void hasClosed();
    void dim();
    void undim();

    struct Pending {
        FOOTER_OVERLAY kind;
        std::function<void()> then;
    };
    FooterMenu& m_footer;
    std::optional<Pending> m_pending;
    std::function<void()> m_then;
    std::function<void()> m_closed;
    bool m_isMoving = false;
    bool m_isClosing = false;
    // Children of the footer.
    FooterOverlay* m_overlays[FOOTER_OVERLAY_COUNT] = {};
    FooterOverlay* m_open = nullptr;
    engine::Node* m_dimming = nullptr;
};

#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

class FooterMenu;

// The menus that slide in over the screen from the footer. There is one at a time.
enum FOOTER_OVERLAY {
    FOOTER_OVERLAY_CHARACTER,
    FOOTER_OVERLAY_ADVENTURE,
    FOOTER_OVERLAY_ARENA,
    FOOTER_OVERLAY_INTERRUPTION,  // offers to go back to the board game
    FOOTER_OVERLAY_FRIENDS,       // on the home screen, by a button of its own
    FOOTER_OVERLAY_COUNT,
};

// Base of these menus. One keeps all touches from the screen while it is there, and the back key
// closes it.
class FooterOverlay : public RZTouchStopLayer {
public:
    using Maker = std::function<FooterOverlay*(FooterMenu&)>;

    // Each menu says how it is made; the footer makes it when it is first opened.
    static void setMaker(FOOTER_OVERLAY kind, Maker maker);
    static FooterOverlay* create(FOOTER_OVERLAY kind, FooterMenu& footer);

    bool init(FOOTER_OVERLAY kind, FooterMenu& footer);
    using RZTouchStopLayer::init;

    FOOTER_OVERLAY getKind() const { return m_kind; }

    // Whether nothing keeps the menu open, or keeps the footer from acting.
    virtual bool canClose() const { return true; }
    virtual bool isOperating() const { return false; }
    // Called when the menu begins to slide in, and when it stands.
    virtual void willOpen() {}
    virtual void hasOpened() {}

    void setVisible(bool isVisible) override;
    void keyBackClicked() override;

protected:
    FooterMenu& getFooter() const { return *m_footer; }
    // Buttons do nothing while the menu slides.
    bool isStanding() const;

private:
    FOOTER_OVERLAY m_kind = FOOTER_OVERLAY_CHARACTER;
    FooterMenu* m_footer = nullptr;  // the parent's parent
};

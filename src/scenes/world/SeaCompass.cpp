/*
 * Lays an unseen button over the pin in the footer and switches between the closed state and an
 * open list. m_list carries that state: open() sets it, and the callback given to the list clears
 * it. The glow of the pin and the visibility of the mascot change together with it, so whatever
 * opens or closes the list has to go through these paths.
 */
#include "scenes/world/SeaCompass.h"

#include "engine/GLView.h"
#include "engine/Sprite.h"
#include "scenes/world/WarpMenu.h"
#include "sound/SoundManager.h"
#include "ui/errand/ErrandMascot.h"
#include "ui/frame/FooterWindPin.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/footer_deck.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

SeaCompass* SeaCompass::create(RZNormalScene& screen, Events events) {
    return engine::make<SeaCompass>(screen, std::move(events));
}

bool SeaCompass::init(RZNormalScene& screen, Events events) {
    constexpr engine::Size kSize{52, 35};
    if (!Node::init()) {
        return false;
    }
    m_screen = &screen;
    m_events = std::move(events);
    // The sprite has no picture and only lends its size to the button as the area to tap; what the
    // player sees is the pin.
    engine::Sprite* const blank = engine::Sprite::create();
    blank->setContentSize(kSize);
    m_button = RZMenuItemSprite::create(blank);
    m_button->setCallback([this] {
        if (m_events.mayOpen()) {
            pin().playTouch();
            open();
        }
    });
    m_button->setPosition(rzlayout::footer_deck::WINDPIN.getCenterPoint());
    addChild(UtilityForLayout::packageCommonButton(m_button, TouchPriority::LIST));
    return true;
}

void SeaCompass::open() {
    SoundManager::playSE("se_world_windpin_open.ogg");
    pin().setGlowing(true);
    // The mascot may be missing from the screen, so the pointer is checked at each use.
    auto* const mascot = LessonTargets::findBelow<ErrandMascot>(*m_screen);
    const auto showMascot = [mascot](bool isVisible) {
        if (mascot) {
            mascot->setVisible(isVisible);
        }
    };
    showMascot(false);
    // Everything that open() changed is undone in the closed callback, not in close(), so it also
    // happens when the list closes by itself.
    m_list = WarpMenu::create(m_events.load(), {.chosen = m_events.chosen, .closed = [=, this] {
                                                    m_list = nullptr;
                                                    showMascot(true);
                                                    pin().setGlowing(false);
                                                }});
    addChild(m_list);
    // The list isn't one of the popups, for which this is done anyway.
    engine::GLView::instance().dropSecondTap();
}

void SeaCompass::close() {
    // m_list isn't cleared here; the list's closed callback does that. Without an open list the
    // call does nothing.
    if (m_list) {
        m_list->close();
    }
}

engine::Node* SeaCompass::getButton() const {
    return m_button;
}

engine::Node* SeaCompass::findIsland(int areaId) const {
    return m_list ? m_list->findCell(areaId) : nullptr;
}

FooterWindPin& SeaCompass::pin() const {
    return *m_screen->getCommonMenu()->getFooter().getWindPin();
}

/*
 * Lets the player pick one of the ships held and shows its picture, names, texts and boosts. A tap
 * in the list, init() and refresh() all lead to show(), the latter two only if there is a ship; it
 * replaces the picture, fills both boards and then calls the changed callback. The selection is an
 * index into m_ships, while the list counts places, and indexOf() turns a place into an index.
 * refresh() loads the ships anew, rebuilds the list and finds the selection again by its unique
 * id.
 */
#include "ui/ship/ShipSelectLayer.h"

#include <algorithm>

#include "db/models/user/UserShipNewModel.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/dockyard.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/ship/ShipInformationBoard.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/util/UtilityForShip.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;

namespace {

constexpr unsigned kColumns = 3;
constexpr engine::Size kCell{49.6f, 49.7f};
constexpr engine::Size kView{150.8f, 168};

}  // namespace

ShipSelectLayer* ShipSelectLayer::create(RZNormalScene& screen, Options options) {
    return engine::make<ShipSelectLayer>(screen, std::move(options));
}

bool ShipSelectLayer::init(RZNormalScene& screen, Options options) {
    if (!Layer::init()) {
        return false;
    }
    m_screen = &screen;
    m_options = std::move(options);
    // The boards, the ships and the list have to exist before select(), which uses them all. If
    // there is a ship, the changed callback runs for the first time in here, before create() has
    // returned the layer.
    m_nameBoard = ShipNameBoard::create(m_options.button);
    addChild(m_nameBoard, 1);
    m_information = ShipInformationBoard::create();
    addChild(m_information, 3);
    m_ships = ShipData::createAllHold();
    addSelector();
    select(m_options.selected);
    return true;
}

// Null when there is no ship. The pointer leads into m_ships and holds only until refresh()
// replaces them.
const ShipData* ShipSelectLayer::getSelected() const {
    return m_selected < m_ships.size() ? &m_ships[m_selected] : nullptr;
}

// ---- the selector -------------------------------------------------------------------------------

void ShipSelectLayer::addSelector() {
    // A view 168 high shows 168 / 49.7, about 3.4 rows, so that up to five rows of three can be in
    // sight at once: 15 holders.
    constexpr unsigned kHolders = 15;
    constexpr engine::Point kMiddle{86, 298};
    constexpr float kBarInset = 9;
    if (m_selector) {
        m_selector->removeFromParent();
        m_icons.clear();
    }
    m_selector = engine::Node::create();
    engine::Sprite* frame = UtilityForLayout::safeCreateForCCSprite("dockyard_ship_select_bg.png");
    frame->setPosition(kMiddle);
    m_selector->addChild(frame);
    addChild(m_selector, 2);
    m_list = WNVirtualListView::create(kView, kHolders,
                                       {.direction = WNScrollView::VERTICAL,
                                        .itemCount = static_cast<unsigned>(m_ships.size()),
                                        .itemSize = kCell,
                                        .columnCount = kColumns},
                                       this);
    // Half of kBarInset further left than the middle would be, at x = 86 - 75.4 - 4.5 = 6.1, which
    // leaves room for the bar.
    m_list->setPosition(kMiddle - engine::Point{kView.width / 2 + kBarInset / 2, kView.height / 2});
    m_list->setTouchPriority(TouchPriority::LIST);
    m_selector->addChild(m_list, 2);
    m_list->start();
    // The bar stands inside the selector's frame.
    constexpr float kBarFromRight = 147.5f;
    UtilityForList::addVerticalScrollBar(m_selector, m_list, -1, kBarFromRight);
}

void ShipSelectLayer::reuquestedShowItem(WNVirtualListView*, unsigned index, engine::Node* holder) {
    constexpr float kScale = 0.9f;
    holder->removeAllChildren();
    engine::Sprite* icon = UtilityForShip::createShipIconSprite(m_ships.at(indexOf(index)));
    icon->setScale(kScale);
    icon->setPosition({kCell.width / 2, kCell.height / 2});
    holder->addChild(icon);
    // Replaced whenever the place is shown again. Look up only places in sight, since a holder
    // drops its old icon when it gets a new one.
    m_icons[index] = icon;
}

void ShipSelectLayer::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    const auto place = static_cast<unsigned>(args->itemIndex);
    SoundManager::playTapSE();
    show(indexOf(place));
    auto* icon = static_cast<engine::Sprite*>(m_icons.at(place));
    UIAnimation::buttonPushActionToScale(icon, icon->getScale());
    // show() has deleted the ship's UserShipNewModel record, but the icon is drawn already and has
    // to be changed by itself.
    UtilityForShip::removeShipNew(icon);
}

// ---- the selected one ---------------------------------------------------------------------------

void ShipSelectLayer::select(uint64_t uniqueId) {
    const auto found = std::ranges::find(m_ships, uniqueId, &ShipData::uniqueId);
    // An unknown id, such as that of a ship no longer held, falls back to the first of m_ships.
    const size_t index = found == m_ships.end() ? 0 : found - m_ships.begin();
    if (index < m_ships.size()) {
        // The way back from index to place: if indexOf(0) is 9, ship 7 stands at place 2.
        m_list->showItem(static_cast<unsigned>(indexOf(0) - index));
        show(index);
    }
}

void ShipSelectLayer::refresh() {
    // The id is taken before m_ships changes, since the same index may mean another ship
    // afterwards.
    const uint64_t selected = getSelected() ? getSelected()->uniqueId : 0;
    m_ships = ShipData::createAllHold();
    addSelector();
    select(selected);
}

void ShipSelectLayer::show(size_t index) {
    constexpr float kScale = 0.8f;
    m_selected = index;
    const ShipData& ship = m_ships[index];
    if (m_picture) {
        m_picture->removeFromParent();
    }
    m_picture = UtilityForShip::createShipSprite(ship, UtilityForShip::PICTURE_ENTIRE,
                                                 rzlayout::dockyard::SHIP);
    // Multiplied, not set, to keep the scale that createShipSprite() gave.
    m_picture->setScale(m_picture->getScale() * kScale);
    addChild(m_picture);
    m_nameBoard->show(ship);
    m_information->show(ship);
    addBoosts(ship);
    UserShipNewModel::deleteIfExist(ship.uniqueId);
    if (m_options.changed) {
        m_options.changed(ship);
    }
}

// What good modifications would add.
void ShipSelectLayer::addBoosts(const ShipData& ship) {
    constexpr engine::Point kPlaces[] = {{300, 260}, {300, 228}};
    constexpr float kScale = 0.75f;
    if (m_boosts) {
        m_boosts->removeFromParent();
        // Has to be null on the early return below, since setPictureVisible() tests it.
        m_boosts = nullptr;
    }
    if (!ship.isEnabledMod()) {
        return;
    }
    m_boosts = engine::Node::create();
    addChild(m_boosts, 7);
    for (int phase = 1; phase <= 2; ++phase) {
        RZMenuItemSprite* button = RZMenuItemSprite::create(
            UtilityForShip::createShipLevelBoostIcon(ship.boostPhase >= phase));
        button->enableTapAnimation();
        button->setScale(kScale);
        button->setPosition(kPlaces[phase - 1]);
        // The tap asks getSelected() instead of capturing ship, a reference into m_ships that
        // refresh() would leave dangling. show() rebuilds the buttons, so they belong to the
        // selected ship.
        button->setCallback([this, phase] {
            if (m_screen->isBusy()) {
                return;
            }
            SoundManager::playTapSE();
            const auto close = m_screen->popups().closing();
            m_screen->popups().show(
                SkillPopups::createShipLevelBoostDetailPopup(*getSelected(), phase, close,
                                                             ScreenPopups::BUTTON_PRIORITY),
                close);
        });
        m_boosts->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
    }
}

void ShipSelectLayer::setPictureVisible(bool isVisible) {
    // Needs a ship to have been shown. The next show() makes a new picture and new boosts, to
    // which this setting doesn't carry over.
    m_picture->setVisible(isVisible);
    if (m_boosts) {
        m_boosts->setVisible(isVisible);
    }
}

/*
 * Sells prizes for gacha coins in a dialogue laid over another screen. open() puts the layer among
 * that screen's popups, init() prepares the deal and loads the pictures, and show() then builds
 * the dialogue. A tapped tile hands its offer to m_deal, which comes back to show() after a
 * purchase and to fetchAnew() after a failure. The handlers of the tiles refer to entries of
 * m_offers, so offers and tiles have to be replaced together.
 */
#include "scenes/shop/CoinExchangeLayer.h"

#include <algorithm>

#include "data/gacha/UserGashaCoinManager.h"
#include "data/shop/PrizeContent.h"
#include "data/user/Login.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "framework/ui/list/WNListViewItem.h"
#include "scenes/shop/PrizeRow.h"
#include "sound/SoundManager.h"
#include "text/coin_exchange.h"
#include "text/mapgame_exchange.h"
#include "ui/character/CharacterVisit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/character_decoration.h"
#include "ui/layout/coin_exchange.h"
#include "ui/layout/mapgame_exchange.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForGashaCoin.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using Offer = MstPrizeExchangeModel::Offer;
namespace text = rzresource::coin_exchange;
namespace layout = rzlayout::coin_exchange;

namespace {

// Four tiles of 62 with the margin of 6 from addPrizes() take 254 of the 260, so kColumns can't
// grow without narrower tiles.
constexpr engine::Size kView{260, 298};
constexpr engine::Size kTile{62, 76};
constexpr size_t kColumns = 4;

// In the order of display.
struct Category {
    // Compared with displayCategory of an offer, so it is not an index into the table.
    int id;
    const char* title;
    // Allows the heading to show the time left, provided that the first offer has a constraint.
    bool hasEnd;
};
// addPrizes() walks through this table alone, so an offer whose category is absent here is not
// displayed.
constexpr Category kCategories[] = {
    {4, "gasha_coin_dialog_title_special.png", true},
    {3, "gasha_coin_dialog_title_limited.png", true},
    {1, "gasha_coin_dialog_title_character.png", false},
    {2, "gasha_coin_dialog_title_item.png", false},
};

// The values are matched by position, so their order has to follow that of StoreTexts.
const StoreTexts kTexts{
    text::NOT_ENOUGH_COIN,
    text::NEEDED_COIN,
    text::NEEDED_COIN,
    rzresource::mapgame_exchange::CURRENT_COIN_MULTIPLE_MESSAGE,
    text::NEEDED_COIN,
    text::NEEDED_COIN,
    rzresource::itemexchange::CONFIRM_LINE_2,
    &text::CURRENT_COIN,
    [](const MstPrizeExchangeModel& prize) {
        return UtilityForGashaCoin::createGashaCoinIcon(prize.getGashaCoinType());
    }};

// One heading speaks for all tiles below it, with the end taken from the first offer of the
// category. If that offer has no constraint, only the picture is shown.
Node* createHeading(const Category& category, const Offer& first) {
    Sprite* heading = UtilityForLayout::safeCreateForCCSprite(category.title);
    if (category.hasEnd && first.constraint) {
        RZLabelTTF* left = RZLabelTTF::createWithLayout("", layout::COIN_EXCHANGE_TIME_LEFT);
        // The end is captured as a plain time stamp, so the label doesn't depend on the offer,
        // which goes away when m_offers is filled again.
        LiveText::keep(left, [end = first.constraint->endAt->timeStamp()] {
            return formatText(text::COIN_EXCHANGE_TIME_LEFT.get(),
                              UtilityForDateTime::aboutLeftTimeStr(Login::getServerTime(), end));
        });
        heading->addChild(left);
    }
    return heading;
}

// Four tiles side by side, which tell who is touched.
class TileRow : public lussetApp::ui::WNListViewItem {
public:
    struct Tile {
        Node* node;
        // Has to be set, as it is called without a check.
        std::function<void()> tapped;
        // May be empty, and then a long touch does nothing.
        std::function<void()> held;
    };
    // The nodes of the tiles must be direct children of the row, because find() compares their
    // boxes with a point in the row's coordinates.
    TileRow(Node* node, std::vector<Tile> tiles)
        : WNListViewItem(node), m_tiles(std::move(tiles)) {}

    void itemTouchSelected(lussetApp::ui::WNListView*, engine::Touch* touch) override {
        if (const Tile* tile = find(touch)) {
            tile->tapped();
        }
    }
    void itemLongTouched(lussetApp::ui::WNListView*, engine::Touch* touch) override {
        if (const Tile* tile = find(touch); tile && tile->held) {
            tile->held();
        }
    }

private:
    // Gives null without a touch or when it falls beside the tiles. The first tile covers x from 6
    // to 59.2 and the second starts at 68, so a touch at 63 hits neither.
    const Tile* find(const engine::Touch* touch) const {
        for (const Tile& tile : m_tiles) {
            if (touch && tile.node->getBoundingBox().contains(
                             getNode()->convertToNodeSpace(touch->getLocation()))) {
                return &tile;
            }
        }
        return nullptr;
    }

    const std::vector<Tile> m_tiles;
};

}  // namespace

// The layer keeps a pointer to the screen, which therefore has to outlive it.
void CoinExchangeLayer::open(RZNormalScene& screen, std::function<RZSceneBase*()> comeBack,
                             std::function<void()> closed) {
    screen.popups().add(
        engine::make<CoinExchangeLayer>(screen, std::move(comeBack), std::move(closed)));
}

bool CoinExchangeLayer::init(RZNormalScene& screen, std::function<RZSceneBase*()> comeBack,
                             std::function<void()> closed) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_screen = &screen;
    m_closed = std::move(closed);
    // After a purchase the dialogue is rebuilt at once with the new coins and offers. After a
    // failure the coins are first fetched from the server.
    m_deal.emplace(PrizeDeal::Use{.screen = screen,
                                  .store = ExchangeStore::COINS,
                                  .texts = kTexts,
                                  .choosesNumber = false,
                                  .comeBack = std::move(comeBack),
                                  .bought = [this] { show(); },
                                  .failed = [this] { fetchAnew(); }});
    setTouchPriority(TouchPriority::POPUP);
    addBlackLayer();
    // Until show() has run there is only the black layer, and m_dialogue is null.
    load();
    return true;
}

// Nobody knows whether the last prize was sold.
void CoinExchangeLayer::fetchAnew() {
    const auto request = [](RZHttpAgent& agent, auto done) {
        UserGashaCoinManager::getInstance().syncUserGashaCoinData(agent, done);
    };
    // Without fresh data the number of coins on display could be wrong, so the layer closes
    // instead of showing it.
    askServer(this, request,
              [this](ASYNC_RESULT result) { result == ASYNC_RESULT_SUCCESS ? show() : close(); });
}

// These offers only tell which characters need pictures. addPrizes() asks for the offers again, as
// time has passed by then.
void CoinExchangeLayer::load() {
    const auto offers = ExchangeStore::COINS.getOffers(Login::getServerTime());
    loadResources(m_screen, m_pictures, RESOURCE_CHARACTERS,
                  PrizeContent::findShownCharacters(offers), {this, &CoinExchangeLayer::show});
}

// Builds the whole dialogue anew, the first time and after each purchase, so that coins, offers
// and dark covers agree. The place in the list is carried over from the old one.
void CoinExchangeLayer::show() {
    const bool isFirst = !m_dialogue;
    // Reads m_list at the time of the call: the old list in the next line, the new one after
    // addPrizes().
    const auto getMost = [this] { return m_list->getScrollView()->getMaxOffset().y; };
    // Has to be measured before the old dialogue is removed, because the list goes with it.
    const float fromTop = m_list ? getMost() - m_list->getScrollView()->getScrollOffsetY() : 0;
    if (m_dialogue) {
        m_dialogue->removeFromParent();
    }
    m_dialogue = UtilityForLayout::safeCreateForCCSprite("gasha_coin_dialog.png");
    m_dialogue->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(m_dialogue);
    const int red = MstPrizeExchangeModel::GASHA_COIN_TYPE_RED;
    addChildAt(m_dialogue,
               UtilityForGashaCoin::createCoinAndQuantityNode(
                   red, UserGashaCoinManager::getInstance().getGashaCoinQuantity(red)),
               layout::COIN_EXCHANGE_STORE_COIN_POSITION.getPoint());
    const auto addButton = [this](const rzlayout::Layout& place, const TapAction& action) {
        m_dialogue->addChild(UtilityForLayout::createCCMenuFromRZLayout(place, action, kNoTag,
                                                                        TouchPriority::POPUP));
    };
    addButton(layout::COIN_EXCHANGE_STORE_CLOSE_BUTTON, [this] {
        SoundManager::playTapSE();
        close();
    });
    addButton(layout::HELP_BUTTON, [this] {
        SoundManager::playTapSE();
        showHelp();
    });
    addPrizes();
    // Keeps the distance from the top. With an old maximum of 500 and an offset of 380 that is
    // 120, so a new maximum of 450 gives 330. If the new list can scroll by only 80, the result is
    // held at 0. On the first build the distance is 0, which shows the top.
    m_list->getScrollView()->setScrollOffsetY(std::max(getMost() - fromTop, 0.0f));
    if (isFirst && !ShownFlags::isShowedGashaCoinExchangeHelpFlag()) {
        // Set before the help opens, so that it doesn't open by itself again.
        ShownFlags::updateShowedGashaCoinExchangeHelpFlag(true);
        showHelp();
    }
}

void CoinExchangeLayer::addPrizes() {
    // The handlers below keep references into m_offers, so it must not change while their tiles
    // stand. show() has removed the old tiles by now.
    m_offers = ExchangeStore::COINS.getOffers(Login::getServerTime());
    auto* list = lussetApp::ui::WNListView::createVertical(kView);
    list->setTouchPriority(TouchPriority::POPUP);
    list->setLongTouchInterval(0.25f);
    list->setSpaces({.row = 4});
    for (const Category& category : kCategories) {
        std::vector<const Offer*> offers;
        for (const Offer& offer : m_offers) {
            if (offer.exchange.displayCategory == category.id) {
                offers.push_back(&offer);
            }
        }
        // An empty category gets no heading, which also makes front() valid here.
        if (!offers.empty()) {
            list->addItem(createHeading(category, *offers.front()));
        }
        // Nine offers give rows that start at 0, 4 and 8, and the last row holds a single tile.
        for (size_t first = 0; first < offers.size(); first += kColumns) {
            Node* row = Node::create();
            row->setContentSize({kView.width, kTile.height});
            std::vector<TileRow::Tile> tiles;
            for (size_t i = first; i < std::min(first + kColumns, offers.size()); ++i) {
                // Refers to the entry in m_offers itself, not to the local list of pointers, so
                // the handlers can use it after this method returns.
                const Offer& offer = *offers[i];
                Node* tile = createTile(offer);
                // The tiles of a row start at 6, 68, 130 and 192.
                addChildAt(row, tile, {6 + kTile.width * static_cast<float>(i - first), 0}, {0, 0});
                const auto look = [this, &offer] {
                    SoundManager::playTapSE();
                    // If no character can be made from the prize, nothing opens.
                    if (const auto character = PrizeContent::createCharacter(offer.exchange)) {
                        CharacterVisit::recommended().of(*character).open(*m_screen);
                    }
                };
                const auto ask = [this, &offer] {
                    SoundManager::playTapSE();
                    m_deal->ask(offer);
                };
                tiles.push_back(
                    {tile, ask,
                     PrizeContent::isCharacter(offer.exchange) ? look : std::function<void()>()});
            }
            list->addItem(engine::Ref<TileRow>::adopt(new TileRow(row, std::move(tiles))));
        }
    }
    Node* window = Node::create();
    window->setContentSize(kView);
    window->setPosition({27, 56});
    window->addChild(list);
    m_dialogue->addChild(window);
    UtilityForList::addVerticalScrollBar(window, list->getScrollView());
    // From here on getMost in show() measures the new list.
    m_list = list;
}

// The tile is smaller than kTile, 53.2 by 72 against 62 by 76, which leaves gaps between
// neighbours.
Node* CoinExchangeLayer::createTile(const Offer& offer) {
    constexpr float kScale = 0.95f;
    constexpr uint8_t kDarkness = 114;
    Node* tile = Node::create();
    tile->setContentSize({53.2f, 72});
    Sprite* icon = PrizePicture::create(offer.exchange);
    icon->setScale(kScale);
    if (offer.exchange.contentType != "gift_item_money") {
        PrizePicture::addQuantity(icon, offer.exchange.quantity,
                                  rzlayout::mapgame_exchange::STORE_ITEM_QUANTITY);
    }
    addChildAt(tile, icon, {3, 72}, {0, 1});
    // A prize with none remaining is darkened but keeps its tap handler, so the answer to a tap is
    // up to m_deal.
    if (getRemaining(offer) == 0) {
        Sprite* cover = UtilityForLayout::safeCreateForCCSprite(
            rzlayout::character_decoration::BLACK.getFilename());
        cover->setOpacity(kDarkness);
        const engine::Size& size = icon->getContentSize();
        // As a child of the icon the cover shares its scale, so its centre is taken from the
        // unscaled size. The price belongs to the tile and is not darkened along with the icon.
        addChildAt(icon, cover, {size.width / 2, size.height / 2});
    }
    Sprite* price =
        UtilityForLayout::createSpriteFromRZLayout(layout::COIN_EXCHANGE_REQUIRED_COIN_BG);
    price->setScale(kScale);
    addChildAt(price,
               UtilityForGashaCoin::createCoinAndQuantityNode(offer.exchange.getGashaCoinType(),
                                                              offer.exchange.requiredPoint),
               layout::COIN_EXCHANGE_REQUIRED_COIN_POSITION.getPoint());
    tile->addChild(price);
    return tile;
}

void CoinExchangeLayer::showHelp() {
    constexpr int kHeight = 250;
    showHelpPictures(*m_screen, {"medalexchange_help_01.png"}, kHeight);
}

void CoinExchangeLayer::keyBackClicked() {
    // The key counts as handled even before the dialogue exists, when the press closes nothing.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_dialogue) {
        SoundManager::playTapSE();
        close();
    }
}

void CoinExchangeLayer::close() {
    // Removal may destroy this layer and m_closed with it, so the callback is copied first and no
    // member is touched afterwards.
    const auto closed = m_closed;
    removeFromParent();
    if (closed) {
        closed();
    }
}

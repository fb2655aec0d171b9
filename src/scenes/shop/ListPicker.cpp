/*
 * Builds the popup in which the player picks one of several exchange lists, each shown by a
 * character's icon in a scrolling grid. Lists, icons and tap areas are filled in the same order,
 * so one index stands for the same list in all three. A tap moves the frame and the two names to
 * that index; a tap on the framed icon, or the select button, hands the list's id to the caller's
 * callback.
 */
#include "scenes/shop/ListPicker.h"

#include "db/models/MissingText.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/mapgame_exchange.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mapgame_exchange.h"
#include "ui/popup/Popup.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using engine::Color4;
using engine::Node;
using UtilityForKorvel::addChildAt;
namespace text = rzresource::mapgame_exchange;
namespace layout = rzlayout::mapgame_exchange;

namespace {

constexpr float kWidth = 220;
constexpr float kHeight = 210;
constexpr size_t kColumns = 4;
constexpr float kStep = 50;
constexpr float kIconScale = 0.714f;

// Ten narrower than the bar, which leaves 5 free on either side once init() has put it at x = 5.
RZSlideText* createName(float height, FontCodes::FONT_PATTERN pattern) {
    return RZSlideText::create("", {.width = static_cast<int>(kWidth) - 10,
                                    .height = static_cast<int>(height),
                                    .pattern = pattern,
                                    .color = FontCodes::FONT_COLOR_BLACK});
}

// The icons with their frame, and the two bars below them that name whoever is chosen.
class Choice : public Node {
public:
    // The bars and icons must exist before select() runs, since it writes the names and looks into
    // m_places. The bars take 20 + 12 + 5 = 37, so the icons begin at y = 37 and the whole is 247
    // high. Lists and callback are copied because taps need them after this call has returned.
    bool init(const std::vector<ExchangeStore::List>& lists, int64_t current,
              const std::function<void(int64_t)>& chosen, int priority) {
        constexpr float kNameHeight = 20;
        constexpr float kSubNameHeight = 12;
        constexpr float kRope = 5;
        constexpr float kBars = kNameHeight + kSubNameHeight + kRope;
        const Color4 kBarColor{170, 146, 101, 255};
        m_lists = lists;
        m_chosen = chosen;
        setContentSize({kWidth, kHeight + kBars});
        const auto addBar = [&](float height, float y, RZSlideText* name) {
            auto* bar = engine::ColorLayer::create(kBarColor, {kWidth, height});
            bar->setPosition({0, y});
            addChildAt(bar, name, {5, height / 2}, {0, 0.5f});
            name->startInnerScheduler();
            addChild(bar);
            return name;
        };
        m_name = addBar(kNameHeight, 0, createName(kNameHeight, FontCodes::FONT_PATTERN_12));
        m_subName = addBar(kSubNameHeight, kNameHeight,
                           createName(kSubNameHeight, FontCodes::FONT_PATTERN_10));
        addIcons(priority, kBars);
        addChildAt(this,
                   UtilityForLayout::safeCreateForCCSprite(
                       rzlayout::mapgame_exchange::LINE_ROPE_SPRITE.getFilename()),
                   {kWidth / 2, kBars});
        // An id that is not among the lists falls back to the first one. With no lists nothing is
        // selected, as select() needs an icon at its index.
        const auto found = std::ranges::find(m_lists, current, &ExchangeStore::List::id);
        if (!m_lists.empty()) {
            select(found == m_lists.end() ? 0 : static_cast<size_t>(found - m_lists.begin()));
        }
        return true;
    }
    using Node::init;

    void choose() { m_chosen(m_lists[m_index].id); }

private:
    void addIcons(int priority, float y) {
        auto* ground = engine::ColorLayer::create(Color4{0, 0, 0, 255}, {kWidth, kHeight});
        ground->setPosition({0, y});
        addChild(ground);
        // Rounded up, so that a row just begun counts in full: 9 lists give (9 + 3) / 4 = 3 rows.
        const size_t rows = (m_lists.size() + kColumns - 1) / kColumns;
        Node* content = Node::create();
        // At least as high as the view, so that a few rows still start at its top: 3 rows need 160
        // and get 210, while 5 rows get 260 and scroll.
        const float height = std::max(kHeight, kStep * static_cast<float>(rows) + 10);
        content->setContentSize({kWidth, height});
        std::vector<ScrolledTaps::Area> areas;
        for (size_t i = 0; i < m_lists.size(); ++i) {
            const float size = kStep * 0.8f;
            Node* place = Node::create();
            place->setContentSize({size, size});
            engine::Sprite* icon = UtilityForLayout::safeCreateForCCSprite(
                UtilityForCharacter::getCharacterIconFilename(m_lists[i].characterId));
            icon->setScale(kIconScale);
            addChildAt(place, icon, {size / 2, size / 2});
            // Columns stand at x = 35, 85, 135 and 185, centred in the width of 220. Rows go down
            // from the top: in a content 260 high, index 5 is column 1 of row 1, at x = 85 and y =
            // 260 - 10 - 75 = 175.
            addChildAt(content, place,
                       {35 + kStep * static_cast<float>(i % kColumns),
                        height - 10 - kStep * (static_cast<float>(i / kColumns) + 0.5f)});
            m_places.push_back(place);
            areas.push_back({place, [this, i] { tap(i); }});
        }
        LTScrollView* view = UtilityForScroll::createScrollView({kWidth, kHeight}, content);
        view->setAnchorPoint({0, 0});
        view->setTouchPriority(priority - 1);
        ground->addChild(view);
        UtilityForList::addVerticalScrollBar(ground, view);
        ScrolledTaps::addTo(*view, std::move(areas));
    }

    // The icon selected when the popup opens needs a single tap, because init() has already set
    // m_index to it.
    void tap(size_t index) {
        SoundManager::playTapSE();
        index == m_index ? choose() : select(index);
    }

    // The old frame has to go before m_index changes, since m_index tells where it is. On the
    // first call m_index is 0 and no icon has a frame yet. An unknown character leaves both names
    // empty, but its list can still be chosen.
    void select(size_t index) {
        constexpr int kFrame = 1;
        m_places[m_index]->removeChildByTag(kFrame);
        m_index = index;
        const auto character = MstCharacterModel::createModel(m_lists[index].characterId);
        m_name->setText(character ? character->name.value() : "");
        m_subName->setText(character ? textOrNothing(character->subName) : "");
        m_name->startInnerScheduler();
        m_subName->startInnerScheduler();
        Node* place = m_places[index];
        // The tag lets the next select() find this frame again.
        if (RZSSPlayer* frame = RZSSPlayer::create(layout::FRAME_ITEM_ICON_SSD.getFilename(), 0)) {
            const engine::Size& size = place->getContentSize();
            frame->setPosition({size.width / 2, size.height / 2});
            place->addChild(frame, 1, kFrame);
        }
    }

    std::vector<ExchangeStore::List> m_lists;
    std::function<void(int64_t)> m_chosen;
    size_t m_index = 0;
    std::vector<Node*> m_places;  // below this one
    // Below this one, too.
    RZSlideText* m_name = nullptr;
    RZSlideText* m_subName = nullptr;
};

}  // namespace

Popup ListPicker::create(const std::vector<ExchangeStore::List>& lists, int64_t current,
                         const std::function<void(int64_t)>& chosen, int priority) {
    auto* choice = engine::make<Choice>(lists, current, chosen, priority);
    engine::Sprite* const band =
        UtilityForLayout::safeCreateForCCSprite(layout::POPUP_TITLE_BG_SPRITE.getFilename());
    addChildAt(band,
               RZLabelTTF::createNormalFont(text::ITEM_POPUP_TITLE, FontCodes::FONT_PATTERN_14),
               {band->getContentSize().width / 2, band->getContentSize().height / 2});
    // The select button leaves the popup open; closing it is up to the caller's callback.
    return {.rows = {0, band, 10, choice, 10},
            .width = 260,
            .buttons = {{.label = text::ITEM_POPUP_SELECT,
                         .then = [choice] { choice->choose(); },
                         .stays = true},
                        {.label = text::ITEM_POPUP_CLOSE, .isBack = true}}};
}

/*
 * Shows what was drawn and waits for a touch to finish. A draw that isn't a list is opened one by
 * one: open plays a drop, opened completes its place, and a callback leads to the next open until
 * the index passes the end. A list is built at once by addList, and the points follow a moment
 * later. Both ways end with addPoints and m_isOver, which lets a touch call m_finished. The
 * exception is a new normal character in the last place: its presentation receives m_finished
 * itself, so the points are never added.
 */
#include "scenes/gacha/GashaDrops.h"

#include <algorithm>
#include <array>

#include "data/character/CharacterDataFactory.h"
#include "data/gacha/DrawWay.h"
#include "data/user/UserDataManager.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/gacha/GashaPosters.h"
#include "text/gasha_scene.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/friendgasha_resuit.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
namespace place = rzlayout::friendgasha_resuit;
namespace text = rzresource::gasha_scene;

namespace {

const std::array<const rzlayout::Layout*, 10> kIcons{
    &place::ICON,  &place::ICON2, &place::ICON3, &place::ICON4, &place::ICON5,
    &place::ICON6, &place::ICON7, &place::ICON8, &place::ICON9, &place::ICON10};

void addIcon(Node* parent, int characterId, bool isNew, const engine::Point& where) {
    auto* icon = UtilityForCharacter::createNormalCharacterIconSprite(characterId);
    UtilityForKorvel::addChildAt(parent, icon, where);
    if (isNew) {
        engine::Sprite* mark =
            UtilityForLayout::safeCreateForCCSprite(place::RESULT_NEW_CHARACTER_ICON.getFilename());
        // The mark is a sibling of the icon, so its layout point is added to the icon's place as
        // an offset.
        mark->setScale(0.8f);
        UtilityForKorvel::addChildAt(parent, mark,
                                     where + place::RESULT_NEW_CHARACTER_ICON.getPoint());
    }
}

}  // namespace

GashaDrops* GashaDrops::create(const Options& options) {
    return engine::make<GashaDrops>(options);
}

bool GashaDrops::init(const Options& options) {
    if (!Layer::init()) {
        return false;
    }
    m_drawn = options.drawn;
    m_pointPrice = options.pointPrice;
    m_presentNew = options.presentNew;
    m_finished = options.finished;
    setTouchPriority(TouchPriority::ABOVE_ALL - 1);
    setTouchEnabled(true);
    setTouchMode(engine::TouchMode::OneByOne);
    // A list uses neither m_places nor open; addList sets m_isOver by itself.
    if (m_drawn->isList()) {
        addList();
        return true;
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(place::RESULT_LINE));
    const size_t count = m_drawn->characters.size();
    addChild(RZLabelTTF::createWithLayout(
        formatText(text::RESULT_MULTIPLE.get(), static_cast<int>(count)), place::TEXT_COUNT));
    for (size_t i = 0; i < count; ++i) {
        Node* spot = Node::create();
        // There are ten places; any further character would share the tenth.
        spot->setPosition(kIcons[std::min(i, kIcons.size() - 1)]->getCenterPoint());
        const CharacterDataLite& character = *m_drawn->characters[i].character;
        RZSSPlayer* const drop = GashaPosters::createDrop(character);
        if (drop) {
            drop->setScale(0.9f);
            // Each drop waits until open reaches its index.
            drop->pause();
            spot->addChild(drop);
        }
        engine::Sprite* plus = nullptr;
        // A closed drop shows only that there is a plus; opened tells the number once this sign is
        // hidden.
        if (character.isNormalCharacter() && character.getTotalPlus() > 0) {
            plus = UtilityForLayout::safeCreateForCCSprite(place::PLUS_ICON.getFilename());
            plus->setScale(0.6f);
            plus->setRotation(20);
            UtilityForKorvel::addChildAt(spot, plus, {16, 20});
        }
        addChild(spot);
        // An entry is added even without a drop, because open and opened use the same index for
        // m_places and for the characters.
        m_places.push_back({spot, drop, plus});
    }
    // With no characters this goes straight to the points.
    open(0);
    return true;
}

void GashaDrops::open(size_t index) {
    // The end of the chain: with three characters open runs for 0, 1 and 2, and open(3) adds the
    // points and allows the closing touch.
    if (index >= m_drawn->characters.size()) {
        addPoints();
        m_isOver = true;
        return;
    }
    const Drawn::One& one = m_drawn->characters[index];
    const Place& place = m_places[index];
    if (place.plus) {
        place.plus->setVisible(false);
    }
    // The flash accompanies only those whom m_presentNew will present afterwards; opened tests the
    // same condition.
    if (one.isNew && one.character->isNormalCharacter()) {
        m_flash = RZSSPlayer::create("questresult_effect_opendrop_transition_anim.ssd", 1);
        if (m_flash) {
            addChild(m_flash, 1);
        }
    }
    if (place.drop) {
        place.drop->play();
    }
    playToEnd(place.drop, [this, index](Node*) { opened(index); });
}

void GashaDrops::opened(size_t index) {
    const Drawn::One& one = m_drawn->characters[index];
    Node* const spot = m_places[index].spot;
    // Where the drop's animation is missing, a plain icon takes its place.
    if (!m_places[index].drop) {
        addIcon(spot, one.character->characterId, one.isNew, {});
    }
    if (m_flash) {
        // The member is cleared together with the removal, so the next opened doesn't touch a node
        // that is gone.
        std::exchange(m_flash, nullptr)->removeFromParent();
    }
    const int plus = one.character->getTotalPlus();
    if (Node* label = plus > 0 ? RZCharacterIconSprite::createPlusNumberLabel(plus) : nullptr) {
        UtilityForKorvel::addChildAt(spot, label, {0, 17});
    }
    // The next index is held by value, since the callback may run after opened has returned.
    const auto goOn = [this, next = index + 1] { open(next); };
    if (one.isNew && one.character->isNormalCharacter()) {
        // After the last one the row needn't be shown again.
        const bool isLast = index + 1 == m_drawn->characters.size();
        m_presentNew(index, isLast ? m_finished : goOn);
    } else {
        // A frame later, so that many missing ones don't pile up.
        after(this, 0, goOn);
    }
}

void GashaDrops::addPoints() {
    const bool isList = m_drawn->isList();
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const auto add = [this](const std::string& words, const rzlayout::Layout& layout) {
        RZLabelTTF* label = RZLabelTTF::createWithLayout(words, layout);
        addChild(label);
        return label;
    };
    UIAnimation::slidIn(add(text::FRIEND_POINT, isList ? place::TEXT_FRIEND_POINT_TITLE_MAX_EXECUTE
                                                       : place::TEXT_FRIEND_POINT_TITLE));
    add(std::to_string(user.getFriendPoint()),
        isList ? place::TEXT_FRIEND_POINT_MAX_EXECUTE : place::TEXT_FRIEND_POINT);
    // When the points don't suffice for another draw, the line is left out rather than showing 0.
    if (const int draws = user.countFriendDraws(m_pointPrice); draws > 0) {
        UIAnimation::slidIn(
            add(formatText(text::CAN_DO_TIMES.get(), draws),
                isList ? place::TEXT_MORE_COUNT_MAX_EXECUTE : place::TEXT_MORE_COUNT));
    }
}

engine::Node* GashaDrops::createBoard(const rzlayout::Layout& place, float more) {
    const engine::Rect area = place.getRect();
    engine::NineSlice* const board =
        engine::NineSlice::create(place.getFilename(), {}, {0, 100, 316, 10});
    // The board hangs from its upper left corner, so more lengthens it downwards. With y = 100,
    // height = 200 and more = 100 the top stays at 300 and the bottom moves from 100 to 0.
    board->setContentSize({area.width, area.height + more});
    board->setAnchorPoint({0, 1});
    board->setPosition({area.x, area.y + area.height});
    return board;
}

void GashaDrops::addList() {
    constexpr float kExtra = 100;
    constexpr float kRowHeight = 60;
    const engine::Rect area = place::RESULT_AREA.getRect();
    const float width = area.size().width;
    addChild(createBoard(place::RESULT_AREA, kExtra));
    addChild(RZLabelTTF::createWithLayout(formatText(text::RESULT_MULTIPLE.get(), m_drawn->count),
                                          place::RESULT_TEXT));

    // Materials first, then whoever is rare.
    std::vector<std::pair<int, const Drawn::Counted*>> rows;
    for (const Drawn::Counted& one : m_drawn->list) {
        // Characters missing from the master data get no row, which is why the second loop reads
        // the name without asking again.
        if (const auto character =
                CharacterDataFactory::createLiteCharacterDataFromMasterData(one.characterId)) {
            constexpr int kSupportMaterial = 20;
            const int type = character->getCharacterDataType();
            const bool isMaterial = type == kSupportMaterial || character->isExpItem();
            // The rank decides the order: an experience item of rarity 5 gets 0, another character
            // of rarity 4 gets 1, one of rarity 3 gets 2. The pointers lead into m_drawn->list,
            // which must not change before the rows are built.
            rows.emplace_back(isMaterial ? 0 : character->rarity > 3 ? 1 : 2, &one);
        }
    }
    // A stable sort keeps the order of the draw within each rank.
    std::ranges::stable_sort(rows, {}, &std::pair<int, const Drawn::Counted*>::first);
    auto* list = lussetApp::ui::WNListView::createVertical({width - 10, 222});
    // Lowered by the same kExtra by which the board grew, the list starts 10 above the board's
    // lower edge.
    list->setPosition({area.origin().x + 5, area.origin().y - kExtra + 10});
    // One less than the layer's own priority; smaller values are served first, so the list can be
    // scrolled although the layer takes touches too.
    list->setTouchPriority(TouchPriority::ABOVE_ALL - 2);
    for (const auto& [order, one] : rows) {
        const auto character =
            CharacterDataFactory::createLiteCharacterDataFromMasterData(one->characterId);
        Node* row = Node::create();
        row->setContentSize({width - 10, kRowHeight});
        addIcon(row, one->characterId, one->isNew, {42, kRowHeight / 2});
        constexpr float kBesideName = 146;
        // The name is cut to leave room for the quantity. At a width of 300 it runs from 82 to
        // 236, and the quantity ends at 270.
        RZSlideText* const name =
            RZSlideText::create(character->name, {.width = static_cast<int>(width - kBesideName),
                                                  .height = 16,
                                                  .pattern = FontCodes::FONT_PATTERN_12});
        name->startInnerScheduler();
        UtilityForKorvel::addChildAt(row, name, {82, kRowHeight / 2}, {0, 0.5f});
        UtilityForKorvel::addChildAt(
            row,
            RZLabelTTF::createNormalFont(
                formatText(text::GASHA_RESULT_COUNT_FORMAT.get(), one->quantity),
                FontCodes::FONT_PATTERN_12),
            {width - 30, kRowHeight / 2}, {1, 0.5f});
        list->addItem(row);
    }
    addChild(list);
    UtilityForList::addVerticalScrollBar(this, list);
    constexpr float kPointsLater = 1;
    // Until this runs m_isOver is false, so an early touch can't close the list before the points
    // are there.
    after(this, kPointsLater, [this] {
        addPoints();
        // The button is only a picture; ccTouchEnded doesn't look at where the touch was.
        addChild(UtilityForLayout::createSpriteFromRZLayout(place::CLOSE_BUTTON));
        m_isOver = true;
    });
}

void GashaDrops::ccTouchEnded(engine::Touch*) {
    // Clearing the flag as it is read makes sure that a second touch doesn't finish again.
    if (std::exchange(m_isOver, false)) {
        // Called through a copy, because finishing may destroy this layer, and m_finished with it,
        // during the call.
        const auto finished = m_finished;
        finished();
    }
}

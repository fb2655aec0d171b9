/*
 * Builds the popup with news of a friend's ranking: a background picture to which the title, the
 * player's row, the sentence and the button are added as children. The places come from layouts
 * that share one coordinate system, so each is moved by the background's origin before use. The
 * caller gets the finished node and has to show it, and the button only calls the given callback.
 */
#include "scenes/greetings/FellowNewsPopup.h"

#include "data/social/FellowNews.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/worldmap.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/world_map_pop.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/social/FriendRow.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using namespace rzlayout::world_map_pop;

namespace {

// By FellowNews::Kind.
const rzresource::StringResource* const kTexts[] = {
    &rzresource::worldmap::RANKING_NOTICE_TOP,      &rzresource::worldmap::RANKING_NOTICE_HISCORE,
    &rzresource::worldmap::RANKING_NOTICE_TOP_KEEP, &rzresource::worldmap::RANKING_NOTICE_TOP10,
    &rzresource::worldmap::RANKING_NOTICE_TOP20,    &rzresource::worldmap::RANKING_NOTICE_OVERTAKE,
    &rzresource::worldmap::RANKING_NOTICE_BONUS};

// The kind is used directly as an index into kTexts, so the table must keep the order of the enum,
// and a new kind needs its text at the same position.
engine::Node* createSentence(const FellowNews& news) {
    auto* const text = RZTextArea::createTextArea(
        formatText(kTexts[news.kind]->get(), news.player.nickname),
        WORLDMAP_RANKING_MESSAGE.getRect().size(),
        {.pattern = FontCodes::FONT_PATTERN_10,
         .color = FontCodes::FONT_COLOR_BLACK,
         .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType(),
         .hasShadow = false,
         .isPlain = true});
    return text;
}

}  // namespace

engine::Node* createFellowNewsPopup(const FellowNews& news, const std::function<void()>& close) {
    constexpr float kRowScale = 0.9f;
    enum Depth { PARTS = 1, WORDS };
    engine::Sprite* ground = UtilityForLayout::createSpriteFromRZLayout(WORLDMAP_RANKING_BG);
    // Children are placed relative to the background. With an origin of (10, 50), a part centred
    // at (160, 200) in the layout goes to (150, 150).
    const engine::Point origin = WORLDMAP_RANKING_BG.getPoint();
    const auto add = [&](engine::Node* part, const rzlayout::Layout& place, int depth) {
        part->setPosition(place.getCenterPoint() - origin);
        ground->addChild(part, depth);
    };
    const rzlayout::Layout& title =
        news.isHighScore ? WORLDMAP_RANKING_TITLE_HISCORE : WORLDMAP_RANKING_TITLE_TOTALSCORE;
    ground->addChild(UtilityForLayout::createSpriteFromRZLayout(title, origin), PARTS);
    RZSlideText* name = RZSlideText::create(news.ranking, WORLDMAP_RANKING_TITLE_TTF);
    name->startInnerScheduler();
    // add places a part by its centre, so the anchor has to be in the middle. The player's row
    // needs the same, which also keeps its scaled size centred.
    name->setAnchorPoint({0.5f, 0.5f});
    add(name, WORLDMAP_RANKING_TITLE_TTF, WORDS);

    FriendRow* player = FriendRow::createForRanking(news.player, news.score,
                                                    news.player.kind == FriendData::Kind::Own);
    player->setScale(kRowScale);
    player->setAnchorPoint({0.5f, 0.5f});
    add(player, WORLDMAP_RANKING_ITEM, PARTS);
    ground->addChild(
        UtilityForLayout::createSSPlayerFromRZLayout(WORLDMAP_RANKING_MESSAGE_BG, origin), PARTS);
    add(createSentence(news), WORLDMAP_RANKING_MESSAGE, WORDS);

    RZCommonButton* ok = RZCommonButton::createMediumButton(rzresource::common::OK_STR.get());
    ok->setCallback(close);
    ok->setPosition(WORLDMAP_RANKING_BUTTON.getPoint() - origin);
    RZMenu* menu = RZMenu::createWithItem(ok);
    // The menu sits at the background's corner, so the button's position counts from there too.
    menu->setPosition({});
    menu->setTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    ground->addChild(menu, PARTS);
    // Played while the popup is built, so the caller should show it right away.
    SoundManager::playSE("se_movie_chara_open.ogg");
    return ground;
}

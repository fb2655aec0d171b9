#pragma once

#include "scenes/ranking/Ranking.h"

class RZMenuItemSprite;
class RZNormalScene;
namespace rzlayout {
class Layout;
}

// What rankings and their rewards have in common.
namespace ScreenPieces {

constexpr int BUTTON_DEPTH = 3;

Ranking::Picture pictureOf(const rzlayout::Layout& layout);
// A frame that fills the place of its layout.
Ranking::Picture frameOf(const rzlayout::Layout& layout);
// The pictures behind the list and behind the tabs.
std::vector<Ranking::Picture> arenaEventGrounds();
void addGround(RZNormalScene& screen, const std::string& background, float darkness);
void addPicture(engine::Node* parent, const Ranking::Picture& picture, int depth = 0);
// A button that is only heard while the screen isn't busy.
RZMenuItemSprite* addButton(RZNormalScene& screen, engine::Node* parent,
                            const Ranking::Picture& picture, const std::function<void()>& tapped);
// On the title or beside it, where the title would hide it or its edge.
void addTitleButton(RZNormalScene& screen, const Ranking::Picture& picture,
                    const std::function<void()>& tapped);
void addLeague(RZNormalScene& screen, const Ranking::League& league,
               const std::function<void()>& chooseOther);
struct TabLook {
    const Ranking::Picture& chosen;
    const std::string& other;
    const std::string& cursor;  // over the chosen tab, so far from its middle
    engine::Point cursorPlace = {};
};
void addTab(RZNormalScene& screen, engine::Node* parent, const TabLook& look, bool isChosen,
            const std::function<void()>& tapped);
// The page's own title; the usual one leaves room for the help button, when there is any.
template <class Page>
const UtilityForScene::TitleLook& titleOf(const Page& page) {
    static constexpr UtilityForScene::TitleLook usual;
    static constexpr UtilityForScene::TitleLook besideHelp{.text =
                                                               UtilityForScene::title::HELP_SLIDE};
    return page.titleLook ? *page.titleLook : page.help.pages.empty() ? usual : besideHelp;
}
// A button in the title, when there is any help.
void addHelp(RZNormalScene& screen, const Ranking::Help& help);
// To the screen below; without one to what "create" makes, or home.
void goBack(RZNormalScene& screen, const std::function<RZSceneBase*()>& create);

}  // namespace ScreenPieces

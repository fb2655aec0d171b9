/*
 * Shows the crews of a visit as pages to turn and opens the screens that change them. The visit's
 * CrewKind supplies the title, pages, arrows, extra buttons and an optional hook for a turned
 * page, while this class holds the pager and the common frame. Pages are added by addPages(),
 * possibly after a download, and m_pager is null until then. Changes made on other screens appear
 * through refresh() when the player returns. The footer, the go button and the back button leave
 * through the CrewExit that getExit() makes.
 */
#include "scenes/deck/CrewEditor.h"

#include "engine/Director.h"
#include "scenes/deck/CrewPager.h"
#include "scenes/deck/CrewPicker.h"
#include "scenes/deck/CrewReorder.h"
#include "scenes/deck/CrewTeamPicker.h"
#include "sound/SoundManager.h"
#include "text/deck_edit.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/deck_edit_scene.h"
#include "ui/scene/LastPlace.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/FadeLayer.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using namespace rzlayout::deck_edit_scene;

void CrewEditor::initAppearance() {
    const CrewKind& kind = *m_visit.kind;
    setDimBackground();
    RZMenu* title = UtilityForScene::createTitleAndBackButtonMenu(
        kind.title, {this, &CrewEditor::backButtonCallback}, m_visit.getTitleLook(true));
    if (kind.showHelp) {
        RZMenuItemSprite* help =
            UtilityForLayout::createRZMenuItemSpriteFromRZLayout(DECK_EDIT_HELP_BUTTON);
        help->setCallback([this] {
            if (!isBusy()) {
                SoundManager::playTapSE();
                m_visit.kind->showHelp(*this);
            }
        });
        title->addChild(help, 1);
    }
    title->setPositionY(title->getPositionY() + kind.titleRaise);
    setSceneTitle(title, true);
    setCommonMenu(m_visit.header);
    // A raised title takes the header's room. The header is hidden and its touches are switched
    // off as well, so that it can't react below the title.
    if (kind.titleRaise > 0) {
        getCommonMenu()->getHeader().setVisible(false);
        getCommonMenu()->getHeader().setHeaderTouchEnabled(false);
    }
    FooterMenu& footer = getCommonMenu()->getFooter();
    footer.setSection(kind.section);
    m_visit.showFooter(footer, m_visit.hasFooter);
    // The exit is made when the player taps, not now, so it knows the page that is open at that
    // moment.
    footer.setReplaceSceneDelegate([this](RZSceneBase* next) { getExit().leaveFor(next); });

    std::vector<int64_t> bosses;
    for (const CrewBoss& boss : m_visit.bosses) {
        // Ids of 0 or less stand for no boss and have nothing to load.
        if (boss.characterId > 0) {
            bosses.push_back(boss.characterId);
        }
    }
    // With bosses the pages wait for their resources. The fade and the back key are started at the
    // end of addPages(), so they wait as well.
    if (bosses.empty()) {
        addPages();
    } else {
        loadResources(this, m_resources, RESOURCE_CHARACTERS, bosses,
                      {this, &CrewEditor::addPages});
    }
}

void CrewEditor::addPages() {
    const CrewKind& kind = *m_visit.kind;
    std::vector<CrewPage*> pages;
    for (size_t page = 0; page < kind.count(); ++page) {
        pages.push_back(kind.createPage(*this, page));
    }
    // Opens at the page the visit asks for, or else at the kind's active crew.
    m_pager = CrewPager::create({.frame = kind.frame,
                                 .pages = pages,
                                 .first = m_visit.page.value_or(kind.getActive()),
                                 .turned = [this](size_t) {
                                     if (m_visit.kind->turned) {
                                         m_visit.kind->turned(*this);
                                     }
                                 }});
    getBaseLayer()->addChild(m_pager, 1);
    for (const rzlayout::Layout* const arrow : kind.arrows) {
        engine::Node* const sign =
            pages.size() > 1 ? UtilityForLayout::createSSPlayerFromRZLayout(*arrow) : nullptr;
        if (sign) {
            getBaseLayer()->addChild(sign, 2);
        }
    }
    if (m_visit.createNext) {
        addGoButton();
    }
    if (kind.addButtons) {
        kind.addButtons(*this);
    }
    // The pager reports turns, so the first page needs this call. It comes after the pager and the
    // buttons, which the hook may want to adjust.
    if (kind.turned) {
        kind.turned(*this);
    }
    startFade(3);
    m_isBackKeyEnabled = true;
}

void CrewEditor::addGoButton() {
    constexpr engine::Point kPlace{160, 22};
    m_go = RZCommonButton::createMediumButton(rzresource::deck_edit::MAPGAME_OK_BUTTON);
    m_go->setPosition(kPlace);
    m_go->setCallback([this] {
        if (isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        // The next screen is made only when the exit lets the player go. It is pushed, so the
        // editor stays below and callbackFromPopScene() runs on the return.
        leave([this] { pushScene(m_visit.createNext(getPage())); });
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(m_go, TouchPriority::LIST - 1),
                             2);
}

size_t CrewEditor::getPage() const {
    // Before the pages are added, the first page is assumed.
    return m_pager ? m_pager->getIndex() : 0;
}

void CrewEditor::refresh() {
    for (CrewPage* const page : m_pager->getPages()) {
        // Pages not built yet have nothing on them to bring up to date.
        if (page->isBuilt()) {
            page->refresh();
        }
    }
    // A change of members can alter what the hook shows, just as a turned page does.
    if (m_visit.kind->turned) {
        m_visit.kind->turned(*this);
    }
}

// ---- changes ------------------------------------------------------------------------------------

void CrewEditor::pick(int place) {
    open(new CrewPicker(m_visit, getPage(), place));
}

void CrewEditor::pickAll(int first, int count) {
    open(new CrewTeamPicker(m_visit, getPage(), first, count));
}

void CrewEditor::reorder() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    CrewPage* const page = m_pager->getPage();
    // The page's own members are hidden while the layer for reordering lies above them. The
    // callback keeps this page, shows its members again and then refreshes, so the new order
    // appears.
    page->setMembersVisible(false);
    popups().add(CrewReorder::create(*this, m_visit, getPage(), [this, page] {
        page->setMembersVisible(true);
        refresh();
    }));
}

void CrewEditor::turn(int direction) {
    SoundManager::playTapSE();
    m_pager->turn(direction);
}

void CrewEditor::open(RZSceneBase* screen) {
    SoundManager::playTapSE();
    pushScene(screen);
}

void CrewEditor::callbackFromPopScene() {
    openSlideinSceneTitle();
    refresh();
}

// ---- ways out -----------------------------------------------------------------------------------

CrewExit CrewEditor::getExit() {
    // The page is read at this moment, so an exit should be used at once and not kept while the
    // player turns pages.
    return {.screen = *this,
            .visit = m_visit,
            .saving = m_saving,
            .page = getPage(),
            .show = [this](size_t page) { m_pager->show(page); }};
}

void CrewEditor::leave(std::function<void()> go) {
    getExit().leave(std::move(go));
}

void CrewEditor::backButtonPressed() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    leave([this] {
        RZSceneBase* next = m_visit.createBack ? m_visit.createBack() : nullptr;
        // With a single scene on the stack there is nothing below to return to, so the last place
        // is made instead. A screen from createBack comes first; without either, the editor is
        // just popped.
        if (!next && engine::Director::instance().getSceneCount() == 1) {
            next = LastPlace::create();
        }
        // The cast to void gives both branches of the conditional the same type.
        next ? void(replaceScene(next)) : popScene();
    });
}

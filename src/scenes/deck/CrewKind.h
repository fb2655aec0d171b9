#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>

#include "data/deck/CrewDraft.h"
#include "net/http/ServerCall.h"
#include "text/deck_edit.h"
#include "ui/frame/FooterMarks.h"
#include "ui/util/SceneTitle.h"

struct BoxUse;
struct CrewVisit;
class CrewEditor;
class CrewPage;

// What keeps the player in the editor, and the page on which he can mend it.
struct CrewRefusal {
    size_t page = 0;
    // "stay" closes the popup, which may lead back to the crews; "leave" goes on all the same,
    // where the popup asks.
    std::function<engine::Node*(std::function<void()> stay, std::function<void()> leave,
                                bool leadsBack)>
        createPopup;
};

// How the crews of one kind are edited.
struct CrewKind {
    const rzresource::StringResource& title;
    // The title over the list of characters, where it differs.
    const rzresource::StringResource* boxTitle = nullptr;
    UtilityForScene::TitleLook look = {};
    // The title stands so much higher, in place of the header.
    float titleRaise = 0;
    // Which of the footer's menus the editor belongs to.
    FOOTER_MENU_KEY section = FOOTER_MENU_CHARACTER;
    // Where a page stands, and the arrows beside it.
    const rzlayout::Layout& frame;
    std::array<const rzlayout::Layout*, 2> arrows;
    size_t (*count)();
    size_t (*getActive)();
    CrewPage* (*createPage)(CrewEditor& editor, size_t page);
    // Buttons of the screen itself, beside the title, and what changes there with the page.
    void (*addButtons)(CrewEditor& editor) = nullptr;
    void (*turned)(CrewEditor& editor) = nullptr;
    // What the help button in the title opens; null without that button.
    void (*showHelp)(CrewEditor& editor) = nullptr;

    std::unique_ptr<CrewDraft> (*open)(const CrewVisit& visit, size_t page);
    // The list from which somebody is picked for a place; the first icon empties it where that is
    // allowed. The place is -1 for all at once.
    void (*prepareBox)(const CrewVisit& visit, size_t page, const CrewDraft& draft, int place,
                       BoxUse& use) = nullptr;
    bool (*canBeEmptied)(const CrewDraft& draft, int place);
    // What the player is told when he would leave a crew without those whom it needs.
    const rzresource::StringResource& needed = rzresource::deck_edit::NEED_CAPTAIN;
    // Where each member stands on the strip below the list, when all are picked at once.
    const rzlayout::Layout& (*getStripPlace)(int place);
    struct Strip {
        const rzlayout::Layout& ground;
        const rzlayout::Layout& done;
        const rzlayout::Layout& clear;
        // At the edge of the screen, in place of the footer and the information bar.
        bool isLow = false;
    } strip;

    // For a new order: a member by himself, who is dragged by his icon, and what changes with it.
    // Both stand in a parent at the screen's origin. A place without a node isn't there.
    struct Member {
        engine::Node* node = nullptr;
        engine::Node* icon = nullptr;
    };
    const rzlayout::Layout& reorderButton;  // shown as pressed meanwhile
    Member (*createMember)(const CrewVisit& visit, size_t page, const CrewDraft& draft, int place);
    engine::Node* (*createOrderInfo)(const CrewDraft& draft) = nullptr;

    // What keeps the player here. "isConfirmed" once he wants to leave all the same.
    std::optional<CrewRefusal> (*findRefusal)(const CrewVisit& visit, size_t page,
                                              bool isConfirmed) = nullptr;
    // The shown page becomes the active one. Sends nothing when nothing has changed.
    void (*save)(size_t activePage, RZHttpAgent& agent, AsyncCallback done);
};

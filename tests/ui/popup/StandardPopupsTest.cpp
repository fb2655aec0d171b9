/*
 * Draws the ready-made popups one by one to check their layout, and tests a few of them more
 * closely for their texts and their scrolling. A table pairs a name with a function that builds
 * the node, and the last test walks through it, sets each node before a background and calls
 * lookTidy with a name made from the entry's. The other tests build single popups and either read
 * their labels back with textsIn or compare two pictures.
 */
#include <gtest/gtest.h>

#include "db/device/DeviceDatabase.h"
#include "engine/Sprite.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/StageTest.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/quest.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/popup/InputPopup.h"
#include "ui/popup/NoticePopup.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/popup/RZConsentModulePopup.h"
#include "ui/popup/RZLanguagePopup.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/popup/UtilityForFAQPopup.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

using namespace UtilityForPopup;
using engine::Node;

// Brings together colour tags, an empty line, short numbered lines and long sentences without
// breaks, so that the popups for details and for questions meet all of them in one text.
const std::string kLong =
    "海賊たちは<col=5>宝島<col=1>を目指して船を出した。風は東から吹き、波は高く、船は大きく揺れた。"
    "それでも船長は笑っていた。\n\n1. 船を強くする\n2. 仲間を集める\n3. 宝を探す\n\n"
    "海賊たちは宝島を目指して船を出した。風は東から吹き、波は高く、船は大きく揺れた。"
    "それでも船長は笑っていた。海賊たちは宝島を目指して船を出した。風は東から吹き、波は高く、"
    "船は大きく揺れた。それでも船長は笑っていた。海賊たちは宝島を目指して船を出した。";

// The node is made by a function because the table is filled before any test runs, when there is
// no stage yet to build nodes on.
struct Popup {
    const char* name;
    std::function<Node*()> create;
    // How long the stage runs before the look. It stays 0 unless the entry gives a time, as those
    // do whose popup comes up with some delay.
    float opening = 0;  // seconds
};

// Variants of one popup stand side by side, with and without a title, with short and long lines,
// plain and coloured, since each can break the layout in its own way.
const Popup kPopups[] = {
    {"label-only",
     [] {
         return createLabelOnlyPopup({"船が港に着きました", "しばらくお待ちください"});
     }},
    {"color-label-only",
     [] {
         return createColorLabelOnlyPopup({"<col=5>金貨<col=1>を100枚", "受け取りました"});
     }},
    {"ok",
     [] {
         return createLabelOnlyOKPopup("お知らせ",
                                       {"新しい船が手に入りました", "ドックで確かめよう"}, {});
     }},
    {"ok-no-title",
     [] { return createNoTitleLabelOnlyOKPopup("宝箱を開けました\n中身はプレゼントへ", {}); }},
    {"ok-long-line",
     [] {
         return createNoTitleLabelOnlyOKPopup(
             "港の倉庫に預けた荷物は次の船が着くまで受け取れません", {});
     }},
    {"confirm",
     [] {
         return createLabelOnlyConfirmPopup("船を売却",
                                            {"この船を売却しますか？", "元には戻せません"}, {}, {});
     }},
    {"confirm-breaks",
     [] {
         return createLabelOnlyConfirmPopup(
             "出航しますか？\n風は東です",
             {"スタミナを10使います。\nこの船で出航すると、しばらくの間ほかの船は使えません。"}, {},
             {}, -128, true);
     }},
    {"confirm-title-only",
     [] { return createTitleOnlyConfirmPopup("ホームに戻りますか？", {}, {}); }},
    {"confirm-no-title",
     [] {
         return createNoTitleLabelOnlyConfirmPopup("編成が変わっています\n保存しますか？", {}, {});
     }},
    {"color-confirm",
     [] {
         return createColorLabelOnlyConfirmPopup(
             "強化", {"<col=3>レアなキャラ<col=1>が含まれています"}, {}, {});
     }},
    {"detail", [] { return createDetailPopup("海賊の掟", kLong, {}); }},
    {"detail-short", [] { return createDetailPopup("", "短い説明です。", {}); }},
    {"ask",
     [] {
         return createAskPopup("宝島への航海と、その準備について知っておきたいこと", kLong, {}, {},
                               -128, 300);
     }},
    {"invalid-data", [] { return createInvalidCharacterDataPopup({}); }},
    {"notice",
     [] {
         return NoticePopup{.title = rzresource::initialize::POPUP_TITLE_ATTENTION,
                            .message = rzresource::initialize::MSG_SET_CORRECT_TIME,
                            .buttons = {{.label = "ＯＫ"}}}
             .create();
     }},
    {"support", [] { return UtilityForFAQPopup::createFAQMenuPopup({}, {}); }},
    {"support-copied", [] { return UtilityForFAQPopup::createCopyDonePopup({}); }},
    {"code",
     [] {
         // The entry sets the place itself, because the last test does so only for nodes that are
         // an RZPopupWindow.
         auto* p = CodeEnterPopup::create();
         p->setPosition({160, 240});
         p->setup("シリアルコードを入力してください", 20, {});
         return p;
     }},
    {"response-error",
     [] {
         auto* layer = engine::make<RZCommunicationLayer>();
         // The buttons are flags joined by |, so this entry asks for three at once, while the two
         // after it ask for the retry button alone.
         layer->showPopup(
             {.kind = RequestPopup::Kind::ResponseError,
              .buttons = POPUP_BUTTON_ABORT | POPUP_BUTTON_RETRY | POPUP_BUTTON_SUPPORT,
              .statusCode = 500,
              .reply = {.code = 65, .message = "サーバーが混み合っています。"}},
             {});
         return layer;
     },
     0.2f},
    {"maintenance",
     [] {
         auto* layer = engine::make<RZCommunicationLayer>();
         layer->showPopup({.kind = RequestPopup::Kind::ResponseError,
                           .buttons = POPUP_BUTTON_RETRY,
                           .statusCode = 503},
                          {});
         return layer;
     },
     0.2f},
    {"communication-error",
     [] {
         auto* layer = engine::make<RZCommunicationLayer>();
         layer->showPopup(
             {.kind = RequestPopup::Kind::CommunicationError, .buttons = POPUP_BUTTON_RETRY}, {});
         return layer;
     },
     0.2f},
    {"connect", [] { return RZLoadingPopup::createForConnect(); }},
    {"quest-download",
     [] {
         auto* p = RZLoadingPopup::createForQuestDownload(
             rzresource::quest::DOWNLOAD_TIPS_TITLE, rzresource::quest::DOWNLOAD_TIPS_DESCRIPTION,
             12'345'678);
         // A share with a decimal part here and the full 100 in the next entry, so that both a
         // running and a finished download are drawn.
         p->setProgressPercentage(45.6f);
         return p;
     }},
    {"first-download",
     [] {
         auto* p = RZLoadingPopup::createForDonGameDownload();
         p->setProgressPercentage(100);
         return p;
     }},
    {"all-download", [] { return RZLoadingPopup::createForAllDownload(); }},
    {"clear-resource", [] { return RZLoadingPopup::createForClearResource(); }},
    {"auto-voyage", [] { return RZLoadingPopup::createForAutoVoyageStart(); }},
    {"consent", [] { return RZConsentModulePopup::create({.analytics = true}, {}); }},
    {"language",
     [] {
         auto* p = RZLanguagePopup::create();
         p->selectLanguage({}, false);
         return p;
     }},
    {"language-select",
     [] {
         auto* p = RZLanguagePopup::create();
         p->selectLanguage({}, true);
         return p;
     }},
    {"language-confirm",
     [] {
         auto* p = RZLanguagePopup::create();
         p->selectLanguage({}, false);
         // Goes one step further than the two entries above. The choice needs the popup that
         // selectLanguage has set up, and what follows it gets 0.3 seconds to appear.
         p->choose(RZLanguage::LANGUAGE_FRENCH);
         return p;
     },
     0.3f},
};

// Walks the tree depth first, in the order of the children, so the lists expected below depend on
// the order in which a popup adds its parts. A label ends its branch, and its own children are not
// searched. The node must not be null.
std::vector<std::string> textsIn(const Node* node) {
    if (const auto* label = dynamic_cast<const RZLabelTTF*>(node)) {
        return {label->getString()};
    }
    std::vector<std::string> texts;
    for (const Node* child : node->getChildren()) {
        const auto below = textsIn(child);
        texts.insert(texts.end(), below.begin(), below.end());
    }
    return texts;
}

TEST(StandardPopups, SayNoMoreThanMaintenance) {
    const Stage stage;
    // Builds a layer for one failed reply and returns its texts. No buttons are asked for, yet the
    // popup has its "ＯＫ", which comes first in the list.
    const auto textsFor = [](int status, const std::string& message) {
        auto* layer = engine::make<RZCommunicationLayer>();
        layer->showPopup({.kind = RequestPopup::Kind::ResponseError,
                          .statusCode = status,
                          .reply = {.message = message}},
                         {});
        return textsIn(layer);
    };
    const std::string title = rzresource::common::UNDER_MAINTENANCE;
    // With status 503 the title speaks of maintenance. A reply without a message adds no further
    // text, and "until 5" comes between the button and the title.
    EXPECT_EQ(textsFor(503, ""), (std::vector<std::string>{"ＯＫ", title}));
    EXPECT_EQ(textsFor(503, "until 5"), (std::vector<std::string>{"ＯＫ", "until 5", title}));
    // The text after the button is the message, as in the lists above. With status 500 and no
    // message of the server's, a general one takes its place.
    EXPECT_EQ(textsFor(500, "")[1], rzresource::common::UNEXPECTED_ERROR.get());
}

TEST(StandardPopups, KeepAShortTextInItsBox) {
    Stage stage;
    engine::Scene* const scene = stage.scene();
    RZPopupWindow* const popup = createDetailPopup("", "short", {});
    scene->addChild(popup);
    popup->setPosition({160, 240});
    stage.frames();
    const auto before = stage.picture();
    // The drag begins 40 units inside the upper bound of the box, so that it starts on the popup
    // and not beside it.
    const float y = popup->getBoundingBox().maxY() - 40;
    stage.touchBegan(160, y);
    stage.touchMoved(160, y + 60);
    // Compared while the finger is still down, so that even a shift which would spring back on
    // release is noticed. A text that fits has nothing to scroll.
    EXPECT_EQ(stage.picture()->getPixels(), before->getPixels());
    stage.touchEnded(160, y + 60);
}

TEST(StandardPopups, ShowAPlayersTextAsItIs) {
    const Stage stage;
    const std::string name = "<col=3>Anne";
    RZPopupWindow* const popup = RZPopupWindow::createNormalPopup({300, 0});
    // The setting holds for the texts added after it, so it has to come before them. The tag in
    // "<col=3>Anne" is then shown letter for letter by all four ways of adding a text.
    popup->setPlainText(true);
    popup->addTextArea(name);
    popup->addScrollText(name);
    popup->addSlideText(name, 200);
    popup->addVerticalSlideText(name, rzlayout::common::TITLE_LONG_LABEL, {});
    // From here on tags are read again, and the same name comes out as "Anne". This shows that the
    // four texts above were plain because of the setting.
    popup->setPlainText(false);
    popup->addTextArea(name);
    EXPECT_EQ(textsIn(popup), (std::vector<std::string>{name, name, name, name, "Anne"}));
}

using ShownPopups = StageTest;

TEST_F(ShownPopups, KeepTheirTextsInTheirBoxes) {
    PlayerDatabase player;
    player.open<devicedb::DeviceDatabase>("device.db");
    for (const Popup& popup : kPopups) {
        SCOPED_TRACE(popup.name);
        // Sets the scene of the fixture and not a local one, anew for each popup.
        scene = stage.scene();
        scene->addChild(UtilityForScene::createBackGroundSprite());
        Node* node = popup.create();
        // Only windows are put in place here. Other nodes, such as the layers that show a popup of
        // their own, keep the position they were built with.
        if (dynamic_cast<RZPopupWindow*>(node)) {
            node->setPosition({160, 240});
        }
        scene->addChild(node);
        // Time runs only after the node has joined the scene, so that a popup which opens with a
        // delay is there when it is looked at.
        stage.seconds(popup.opening);
        lookTidy(std::string("popup-") + popup.name);
    }
}

}  // namespace

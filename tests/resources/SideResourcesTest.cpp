/*
 * Tests the smaller downloads beside the main update: banners, documents and the pictures of a
 * single feature. Banners and documents go through the resource controller and tell a screen,
 * which writes what it hears into a string. The pictures go through TinyResourceController: attach
 * a folder, require addresses, then update. Tests of both kinds also read the resources back,
 * where "none" stands for one that cannot be found.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "framework/core/KorvelCommon.h"
#include "resources/TinyResourceController.h"
#include "tests/resources/ResourceServer.h"

namespace {

struct BannerScreen : WeakTarget {
    // Assigns, so the string describes the latest message only. A banner without an action leaves
    // a space at the end, as after "y.png " below.
    void gotBanners(TopBanners::DownloadBannerResourceCallbackMessage* message) {
        events = "banners";
        for (const TopBanners::BannerInfo& banner : message->banners) {
            events += ' ' + banner.fileName + ' ' + banner.action;
        }
    }
    // Appends the file name with '+' or '-', so clear the events before each new request.
    void gotDocument(ServerDocuments::DownloadDocumentCallbackMessage* message) {
        events += message->fileName + (message->success ? '+' : '-');
    }
    std::string events;
};

struct SideResources : testing::Test {
    // Returns at the first event, so events left from an earlier request would end it at once.
    bool wait() {
        return device.wait([&] { return !screen.events.empty(); });
    }

    ResourceDevice device;
    ResourceServer server{device};
    ResourceController& controller = device.controller;
    BannerScreen screen;
};

// The screen is told once the pictures are there. If one of them is damaged, it is told nothing.
TEST_F(SideResources, BannersComeWithAllTheirPictures) {
    server.answer("/top_banners", {R"({"top_banners":[{"resource":")" + server.url() +
                                   R"(/b/x.png.nty","action":"shop?code=[USER_CODE]"},)" +
                                   R"({"resource":")" + server.url() + R"(/b/y.png.nty"}]})"});
    server.answer("/b/x.png.nty", {device.pack({{"x.png", "x"}})});
    server.answer("/b/y.png.nty", {device.pack({{"y.png", "y"}})});
    controller.startBannerResources({&screen, &BannerScreen::gotBanners});
    EXPECT_TRUE(wait());
    // The placeholder for the user's code must be gone from the action by the time the screen gets
    // it.
    EXPECT_EQ(screen.events, "banners x.png shop?code= y.png ");
    EXPECT_EQ(readResource("x.png") + readResource("y.png"), "xy");

    screen.events.clear();
    server.takeRequests();
    server.answer("/b/x.png.nty", {"no container"});
    controller.startBannerResources({&screen, &BannerScreen::gotBanners});
    std::string requests;
    // The requests come in over several frames, so they are collected until the one for x.png has
    // been seen. The frames that follow give a wrong callback the time to appear.
    device.wait([&] { return (requests += server.takeRequests()).ends_with("x.png.nty "); });
    device.frames(30);
    EXPECT_EQ(screen.events + server.takeRequests(), "");
    // The picture fetched before is not kept in use once its new container turns out to be
    // damaged.
    EXPECT_EQ(readResource("x.png"), "none");
}

TEST_F(SideResources, DocumentsComeAnewOrFail) {
    // The constant begins with a slash, which the server needs in the address; the file name in
    // the container and in the message goes without it.
    const std::string& path = KorvelCommon::m_agreement_android_file;
    server.answer(path, {device.pack({{path.substr(1), "terms"}})});
    controller.startAgreementDocumentResources({&screen, &BannerScreen::gotDocument});
    EXPECT_TRUE(wait());
    EXPECT_EQ(screen.events, path.substr(1) + '+');
    EXPECT_EQ(readResource(path.substr(1)), "terms");

    screen.events.clear();
    // No answer is set for this document, so the server replies 404 and the message tells of a
    // failure.
    controller.startAboutCheatingDocumentResources({&screen, &BannerScreen::gotDocument});
    EXPECT_TRUE(wait());
    EXPECT_EQ(screen.events, KorvelCommon::m_about_cheating_android_file.substr(1) + '-');
}

// The pictures of one feature, whose records name their addresses.
struct TinyResources : SideResources {
    TinyResources() {
        for (const char* name : {"a", "b", "c"}) {
            server.answer(std::string("/") + name + ".nty",
                          {device.pack({{name + std::string(".png"), name}})});
        }
    }

    // Gives "nothing" if no download was needed, otherwise the code of the callback: "0" when it
    // has finished, "2" when it has failed.
    std::string update(TinyResourceController& pictures) {
        std::string result;
        if (!pictures.updateResources(
                RZHttpAgent::getInstance(),
                [&](RZHttpAgent&, ASYNC_RESULT code) { result += std::to_string(code); })) {
            return "nothing";
        }
        device.wait([&] { return !result.empty(); });
        return result;
    }
    // Each character of names is one file: "bc" requires b.nty and c.nty. The folder is attached
    // before the addresses are required, and a name may occur twice.
    std::string require(TinyResourceController& pictures, const std::string& names) {
        pictures.attachCacheDirectry(KorvelCommon::m_appinfo_cache_dir);
        for (const char name : names) {
            pictures.requireResource(server.url() + '/' + name + ".nty");
        }
        return update(pictures);
    }
    // Shows the three pictures in fixed order, so "a b none" means that only c.png cannot be read.
    static std::string read() {
        return readResource("a.png") + ' ' + readResource("b.png") + ' ' + readResource("c.png");
    }
};

TEST_F(TinyResources, FetchesWhatIsMissingAndDropsTheRest) {
    EXPECT_FALSE(TinyResourceController::isDownloaded());
    {
        TinyResourceController pictures;
        // a.nty is required twice but fetched once, as the requests further down show.
        EXPECT_EQ(require(pictures, "aab"), "0");
        EXPECT_EQ(read(), "a b none");
        // Neither of these can become a file in the folder, so they are passed over and there is
        // still nothing to update.
        pictures.requireResource("no address");
        pictures.requireResource(server.url() + "/..");
        EXPECT_FALSE(pictures.needUpdateResources());
    }
    // The pictures go out of use with their controller, but the files stay. That is why
    // isDownloaded() holds and the next controller has to fetch c.nty alone.
    EXPECT_EQ(read(), "none none none");
    EXPECT_TRUE(TinyResourceController::isDownloaded());
    EXPECT_EQ(server.takeRequests(), "/a.nty /b.nty ");

    TinyResourceController pictures;
    EXPECT_EQ(require(pictures, "bc"), "0");
    EXPECT_TRUE(pictures.activateResources());
    // This set does not require a.nty any more, so its picture is not available again.
    EXPECT_EQ(read(), "none b c");
    EXPECT_EQ(server.takeRequests(), "/c.nty ");
    EXPECT_EQ(require(pictures, "bc"), "nothing");

    const std::string damaged = std::string("files/Cache") + KorvelCommon::m_appinfo_cache_dir;
    // Damages the stored file behind the controller's back. Attaching again makes it look anew,
    // and activating then fails for b.png while c.png remains readable.
    device.storage.put(damaged + "b.nty", "damaged");
    pictures.attachCacheDirectry(KorvelCommon::m_appinfo_cache_dir);
    EXPECT_FALSE(pictures.activateResources());
    EXPECT_EQ(read(), "none none c");
    EXPECT_EQ(require(pictures, "bc"), "0");

    TinyResourceController::deleteAllCacheDirectory();
    EXPECT_FALSE(TinyResourceController::isDownloaded());
}

// Two controllers share one folder. The popup requires only b.nty, but must not remove a.nty while
// the other still shows it, neither on its update nor when it goes away.
TEST_F(TinyResources, LeavesWhatOthersShow) {
    TinyResourceController home;
    EXPECT_EQ(require(home, "a"), "0");
    {
        TinyResourceController popup;
        EXPECT_EQ(require(popup, "b"), "0");
        EXPECT_TRUE(popup.activateResources());
        EXPECT_EQ(read(), "a b none");
    }
    EXPECT_EQ(read(), "a none none");
}

TEST_F(TinyResources, GoesOnWithoutWhatTheServerLacksOrHasDamaged) {
    server.answer("/a.nty", {"", 404});
    server.answer("/b.nty", {"damaged", 200});
    TinyResourceController pictures;
    // A file that is absent or damaged does not fail the whole: the code is "0" and the remaining
    // picture can be used.
    EXPECT_EQ(require(pictures, "abc"), "0");
    EXPECT_EQ(read(), "none none c");
    server.takeRequests();
    EXPECT_EQ(require(pictures, "ac"), "0") << "the next time it is asked for again";
    // c.nty was stored the first time, so only the absent file is requested.
    EXPECT_EQ(server.takeRequests(), "/a.nty ");
}

TEST_F(TinyResources, FailsOnceAndTellsNobodyWhoIsGone) {
    server.answer("/b.nty", {"", 500});
    TinyResourceController pictures;
    // Unlike a 404, status 500 fails the update, and although three files were required there is a
    // single callback.
    EXPECT_EQ(require(pictures, "abc"), "2");
    {
        // Goes out of scope while its request is under way. That has to withdraw the request as
        // well as the callback, which the check after the block and the extra frames confirm.
        TinyResourceController gone;
        gone.attachCacheDirectry(KorvelCommon::m_appinfo_cache_dir);
        gone.requireResource(server.url() + "/b.nty");
        gone.updateResources(RZHttpAgent::getInstance(),
                             [](RZHttpAgent&, ASYNC_RESULT) { ADD_FAILURE() << "nobody waits"; });
    }
    EXPECT_FALSE(RZHttpAgent::getInstance().isExistMultiRequest());
    device.frames(50);
}

}  // namespace

/*
 * Drives the movie player and the web view from the game's side and reads in the phone's record
 * what reached the Java side. Calls that answer through callbacks need a frame() before their
 * results can be checked. Player, frame size and web callbacks are shared by the whole program, so
 * the tests put back what they change.
 */
#include <gmock/gmock.h>

#include "engine/GLView.h"
#include "framework/platform/WNMoviePlayer.h"
#include "framework/platform/WebView.h"
#include "tests/kit/TestPhone.h"

namespace {

using testing::ElementsAre;

// The views that Java lays over the screen.
class ViewsTest : public testing::Test {
protected:
    // Throws away what was recorded before, so that a test compares just its own entries.
    ViewsTest() { m_phone.takeRecord(); }
    // The web page test changes the frame size, while the expected movie places count on 640 x
    // 960.
    ~ViewsTest() override { engine::GLView::instance().setFrameSize(640, 960); }

    Phone& m_phone = testPhone();
};

struct Viewer : lussetApp::movie::WNMoviePlayerEventListener, WeakTarget {
    std::vector<int> statuses;
    void statusChanged(lussetApp::movie::MOVIE_STATUS status) override {
        statuses.push_back(status);
    }
};

TEST_F(ViewsTest, playMoviesWhereTheGameWantsThem) {
    lussetApp::movie::WNMoviePlayer player;
    EXPECT_LT(player.play(), 0);
    Viewer viewer;
    lussetApp::movie::WNMoviePlayer& shared = lussetApp::movie::WNMoviePlayer::instance();
    shared.initialize();
    shared.setEventListener(&viewer);
    EXPECT_LT(shared.setUrl(nullptr), 0);
    EXPECT_LT(shared.setFile("missing.mp4"), 0);
    EXPECT_EQ(shared.setUrl("https://example.com/a.mp4"), 0);
    // Game units are doubled and y is turned round to count from the top: 960 - (20 + 50) * 2 =
    // 820. The full-screen entry in the record comes from before this call.
    EXPECT_EQ(shared.setViewRect({10, 20, 100, 50}), 0);
    EXPECT_EQ(shared.play(), 0);
    m_phone.frame();
    // The shared player lives longer than the local viewer, so it must let go of it.
    shared.setEventListener(nullptr);
    EXPECT_THAT(viewer.statuses, ElementsAre(2, 3));
    EXPECT_THAT(m_phone.takeRecord(),
                ElementsAre("movie at: 0.0 0.0 640.0 960.0", "movie at: 20.0 820.0 200.0 100.0",
                            "movie: https://example.com/a.mp4"));
}

TEST_F(ViewsTest, placeWebPagesOnAnyScreen) {
    // With the last argument true, units are doubled and the margins around a centred 640 x 960
    // area are added: (1000 - 640) / 2 + 20 = 200 across, (1136 - 960) / 2 + 40 = 128 down. With
    // false the numbers pass unchanged.
    const auto placeOf = [&](float frameWidth, float frameHeight) {
        engine::GLView::instance().setFrameSize(frameWidth, frameHeight);
        setRectWebView(10, 20, 100, 50, 1, true);
        return m_phone.takeRecord().at(0);
    };
    EXPECT_EQ(placeOf(640, 960), "web view at: 20 40 200 100");
    EXPECT_EQ(placeOf(1000, 960), "web view at: 200 40 200 100");
    EXPECT_EQ(placeOf(640, 1136), "web view at: 20 128 200 100");
    setRectWebView(10, 20, 100, 50, 1, false);
    EXPECT_EQ(m_phone.takeRecord().at(0), "web view at: 10 20 100 50");
}

TEST_F(ViewsTest, letTheGameTakeAddressesFromWebPages) {
    // Static, so that a lambda without captures can count in it.
    static int finished = 0;
    setCallbackForWebViewShouldStartLoadWithRequest([](const char* address, int, int) {
        return std::string_view(address).starts_with("https:");
    });
    setCallbackForWebViewDidFinishLoad([] { ++finished; });
    const char* const keys[] = {"X-SESSION"};
    const char* const values[] = {"s1"};
    EXPECT_TRUE(addWebViewWithHeader(0, 0, 9, 9, "https://example.com", 1, keys, values, 1, 0,
                                     false, 0, "", 0, "", nullptr));
    // The callback refuses this address. The call still returns true, but no page is recorded and
    // no finish is counted.
    EXPECT_TRUE(addWebView(0, 0, 9, 9, "game:close", 1, 0, false, 0, "", 0, "", ""));
    m_phone.frame();
    EXPECT_EQ(finished, 1);
    EXPECT_THAT(m_phone.takeRecord(), ElementsAre("web page: https://example.com"));
    setCallbackForWebViewShouldStartLoadWithRequest(nullptr);
    setCallbackForWebViewDidFinishLoad(nullptr);
}

}  // namespace

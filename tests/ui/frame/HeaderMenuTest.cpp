#include "ui/frame/HeaderMenu.h"

#include <gmock/gmock.h>

#include "tests/ui/frame/FrameTest.h"

namespace {

using HeaderMenuTest = FrameTest;

TEST_F(HeaderMenuTest, Looks) {
    for (const int type : {0, 1, 2, 3, 4}) {
        show(new Screen(HEADER_TYPE(type)));
        look("header-" + std::to_string(type));
    }
}

}  // namespace

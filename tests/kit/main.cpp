#include <gmock/gmock.h>

#include "tests/kit/ExpectedErrors.h"

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    watchErrors();
    return RUN_ALL_TESTS();
}

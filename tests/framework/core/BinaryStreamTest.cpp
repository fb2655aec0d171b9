#include "framework/core/BinaryStream.h"

#include <gtest/gtest.h>

using lussetBase::IO::BinaryStream;

TEST(BinaryStream, ReadsBackWhatWasWrittenAnywhere) {
    BinaryStream stream;
    EXPECT_EQ(stream.write("0123456789", 10), 10);
    EXPECT_EQ(stream.seek(3, lussetBase::IO::SEEK_FROM_END), 7);
    char bytes[5];
    EXPECT_EQ(stream.read(bytes, 5), 3);
    EXPECT_EQ(std::string_view(bytes, 3), "789");
    EXPECT_EQ(stream.read(bytes, 5), 0);

    EXPECT_EQ(stream.seek(-1, lussetBase::IO::SEEK_FROM_START), -1);
    stream.seek(8, lussetBase::IO::SEEK_FROM_START);
    stream.write("abc", 3);
    stream.seek(2, lussetBase::IO::SEEK_FROM_POSITION);
    stream.write("!", 1);
    EXPECT_EQ(stream.contents(), std::string("01234567abc\0\0!", 14));
}

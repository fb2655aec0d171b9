#pragma once

#include <optional>
#include <string>
#include <vector>

namespace kits {

// What plays here in place of a phone's movies. The movie's file is a text that lists its pictures:
// {"rate": 12, "pictures": ["flag_1.png", "flag_2.png"], "sound": "se_flag.ogg"}
struct PictureSequence {
    // Nothing when there is no such file, or no picture in it.
    static std::optional<PictureSequence> read(const std::string& fileName);

    float rate = 0;  // pictures a second
    std::vector<std::string> pictures;
    std::string sound;
};

}  // namespace kits

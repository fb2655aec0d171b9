#pragma once

#include <string>

// What a gacha wants for one of its characters; empty names stand for the usual ones.
struct CharacterAppearance {
    std::string animation;
    std::string sign;
    std::string voicePlay;
    std::string cutInPicture;
    std::string cutInVoice;
};

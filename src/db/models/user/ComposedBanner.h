#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <set>
#include <string>
#include <vector>

class AppInformationModel;

// A picture of a banner that the game puts together. The first one is the ground on which the
// others lie.
struct AutoCreateBannerInfo {
    int x = -1;
    int y = -1;
    // The character whose picture it is; -1 for a picture that is shown whole.
    int characterId = -1;
    float scale = 1;
    std::string fileName;
    // The part of the picture that is shown, in pixels.
    int cutX = -1;
    int cutY = -1;
    int cutWidth = -1;
    int cutHeight = -1;
};

// As the table holds them; an empty text without any.
std::string packBanner(yajl_val layers);
// Empty for a damaged text.
std::vector<AutoCreateBannerInfo> unpackBanner(const std::string& packed);
// Who stands on the banners of notices; their pictures have to be there.
std::set<int64_t> getBannerCharacters(const std::vector<AppInformationModel>& notices);
// The same for all ordinary notices.
std::set<int64_t> getBannerCharacters();

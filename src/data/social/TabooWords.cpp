#include "data/social/TabooWords.h"

#include <array>

using namespace std::string_view_literals;

namespace {

constexpr std::array kWords{
    // Abuse and threats, in the scripts in which they are written.
    "死ね"sv, "しね"sv, "シネ"sv, "殺す"sv, "ころす"sv, "コロス"sv, "氏ね"sv, "くたばれ"sv,
    "消えろ"sv, "きえろ"sv, "馬鹿野郎"sv, "バカヤロウ"sv, "ばかやろう"sv, "クズ野郎"sv,
    "ゴミ野郎"sv, "キチガイ"sv, "きちがい"sv, "気違い"sv, "fuck"sv, "Fuck"sv, "FUCK"sv, "shit"sv,
    "Shit"sv, "SHIT"sv, "bitch"sv, "Bitch"sv, "BITCH"sv,
    // Offers that don't belong in a game.
    "援助交際"sv, "援交"sv, "エンコー"sv, "出会い系"sv, "アカウント販売"sv, "アカ売り"sv,
    "リアルマネー"sv, "RMT"sv, "rmt"sv, "口座番号"sv,
    // Addresses of pages and mailboxes.
    "http"sv, "www."sv, ".com"sv, ".net"sv, ".org"sv, ".info"sv, ".jp"sv, ".ne.jp"sv, ".tv"sv,
    "@docomo"sv, "@softbank"sv, "@gmail"sv, "@yahoo"sv,
    // Numbers of mobile phones.
    "090-"sv, "080-"sv, "070-"sv, "０９０−"sv, "０８０−"sv, "０７０−"sv,
    // Tags of rich texts.
    "<col="sv, "<img="sv, "<url="sv, "<icon="sv, "<serial="sv, "<gasha"sv, "<character_id="sv,
    "<immersive_illust"sv, "<area_map"sv, "<sale="sv, "<exchange="sv, "<run_game"sv,
    "<unlock_area"sv, "<twitter"sv, "<facebook"sv, "<naver_cafe"sv, "<vincla"sv, "<steering"sv};

}  // namespace

std::span<const std::string_view> TabooWords::all() {
    return kWords;
}

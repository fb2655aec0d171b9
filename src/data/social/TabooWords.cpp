#include "data/social/TabooWords.h"

#include <array>

using namespace std::string_view_literals;

namespace {

// Each counts inside of other words, too: that is why a few are missing.
constexpr std::array kWords{
    // Abuse and threats, in the scripts in which they are written.
    "死ね"sv, "殺す"sv, "コロス"sv, "くたばれ"sv, "消えろ"sv, "きえろ"sv, "馬鹿野郎"sv,
    "バカヤロウ"sv, "ばかやろう"sv, "クズ野郎"sv, "ゴミ野郎"sv, "キチガイ"sv, "気違い"sv, "fuck"sv,
    "Fuck"sv, "FUCK"sv, "bitch"sv, "Bitch"sv, "BITCH"sv,
    // Insults to groups of people.
    "支那人"sv, "シナ人"sv, "チャンコロ"sv, "ちゃんころ"sv, "チョン公"sv, "ちょん公"sv, "鮮人"sv,
    "朝鮮人死"sv, "黒んぼ"sv, "くろんぼ"sv, "クロンボ"sv, "毛唐"sv, "露助"sv, "穢多"sv, "部落民"sv,
    "つんぼ"sv, "ツンボ"sv, "知恵遅れ"sv, "池沼"sv, "白痴"sv, "おかま野郎"sv, "オカマ野郎"sv,
    "ホモ野郎"sv, "レズ野郎"sv, "乞食"sv, "こじき"sv, "コジキ"sv,
    // Sexual words.
    "セックス"sv, "せっくす"sv, "SEX"sv, "sex"sv, "Sex"sv, "性器"sv, "陰茎"sv, "陰部"sv, "ちんぽ"sv,
    "チンポ"sv, "ちんちん"sv, "チンチン"sv, "おまんこ"sv, "オマンコ"sv, "おっぱい"sv, "オッパイ"sv,
    "巨乳"sv, "乳首"sv, "オナニー"sv, "おなにー"sv, "自慰"sv, "手淫"sv, "フェラチオ"sv, "クンニ"sv,
    "中出し"sv, "顔射"sv, "射精"sv, "勃起"sv, "精液"sv, "ザーメン"sv, "強姦"sv, "レイプ"sv,
    "れいぷ"sv, "輪姦"sv, "痴漢"sv, "盗撮"sv, "近親相姦"sv, "児童ポルノ"sv, "ロリコン"sv,
    "ろりこん"sv, "ポルノ"sv, "アダルト"sv, "エロ動画"sv, "エロ画像"sv, "売春"sv, "買春"sv,
    "風俗嬢"sv, "ソープランド"sv, "デリヘル"sv, "ヤリマン"sv, "やりまん"sv, "ヤリチン"sv,
    "やりちん"sv, "童貞"sv, "淫乱"sv, "変態"sv, "裸画像"sv, "セフレ"sv, "せふれ"sv, "ラブホ"sv,
    "コンドーム"sv, "penis"sv, "Penis"sv, "PENIS"sv, "pussy"sv, "Pussy"sv, "PUSSY"sv, "porn"sv,
    "Porn"sv, "PORN"sv,
    // Offers that don't belong in a game.
    "援助交際"sv, "援交"sv, "出会い系"sv, "アカウント販売"sv, "アカ売り"sv, "リアルマネー"sv,
    "RMT"sv, "口座番号"sv,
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

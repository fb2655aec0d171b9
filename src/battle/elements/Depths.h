#pragma once

namespace Quest {

// What lies above what in the field, which zooms and shakes. Characters stand between Characters
// and CharactersEnd, the lower ones on the screen in front: see characterDepth().
enum class FieldDepth : int {
    Background = 0,
    CharacterShadow = 90,
    CharacterAura = 91,
    AttackBackdrop = 92,
    Characters = 100,
    CharactersEnd = 580,
    Fortress = 1061,
    CombinedMember = 1062,
    CaptainCursor = 1063,
    StateIcon = 1064,
    Hit = 1066,
    Ambience = 1068,
    Cure = 1092,
    Resist = 1094,
    FormidableMark = 1096,
    DamageCut = 1099,
    TargetCursor = 1110,
    Guts = 1111,
    Drop = 1120,
    Coin = 1121,
    Soul = 1124,
    Smoke = 1156,
    Ring = 1157,
    TapResult = 1158,
    RecoveryItem = 1163,
    EnemyBar = 1168,
    DamageNumber = 1170,
    TurnCounter = 1172,
    ZoomLines = 1173,
    SlotEffect = 1174,
    CooperationHit = 1181,
    SupporterBack = 1183,
    TurnEndDamage = 1191,
};

// The same on the screen, which stays in its place above the field.
enum class ScreenDepth : int {
    MapLoop = 1000,
    PartyBar = 1069,
    Rows = 1070,
    InformationBar = 1070,
    PartyHealth = 1071,
    ShipChip = 1078,
    BlankChip = 1079,
    Chips = 1080,  // one for each place
    CooperationGuide = 1092,
    PartyActs = 1093,
    CharacterActs = 1094,
    HealthTrend = 1095,
    ChipEffect = 1095,
    AutoPlayButton = 1122,
    TapEffect = 1139,
    CollectedPoints = 1140,
    Total = 1150,
    Limit = 1162,
    Combo = 1165,
    ChainFactor = 1166,
    ChainCount = 1166,
    FinalTap = 1167,
    PartyNumber = 1170,
    HealAllGauge = 1173,
    SlotEffect = 1174,
    Speech = 1175,
    Choice = 1176,
    ExceedCutIn = 1179,
    CutIn = 1180,
    VictoryLine = 1182,
    Supporter = 1185,
    Help = 1186,
    CaptainShift = 1191,
    Story = 1999,
    InformationBarOverFooter = 2000,
    Menu = 2001,
    Fade = 9000,
    Chat = 10000,
    Tutorial = 10000,
    Notice = 20000,
};

constexpr FieldDepth operator+(FieldDepth depth, int steps) {
    return static_cast<FieldDepth>(static_cast<int>(depth) + steps);
}
constexpr ScreenDepth operator+(ScreenDepth depth, int steps) {
    return static_cast<ScreenDepth>(static_cast<int>(depth) + steps);
}

// Of a character whose feet are at this height.
constexpr FieldDepth characterDepth(float y) {
    // A partner may tell of any height.
    constexpr float kHighest = 480;
    const float height = y >= 0 && y <= kHighest ? y : y > 0 ? kHighest : 0;
    return FieldDepth::CharactersEnd + -static_cast<int>(height);
}

}  // namespace Quest

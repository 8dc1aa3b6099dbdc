/*
 * Brings the fields of a loaded record into the ranges the game can use, changing the record in
 * place and never rejecting it. SaveData::GetClass calls the `fit` overload for the record's type
 * right after the reader has filled it, so an odd value from the file is clamped, moved to the
 * nearest step, shortened or emptied. The looks go through one shared template, because settings
 * and saved game name those fields alike. Fields not touched here, such as studentMax, keep what
 * was read.
 */
#include "services/records.h"

#include <cmath>

#include "engine/scene/scene.h"

namespace {
void within(int& value, int low, int high) { value = std::clamp(value, low, high); }
void within(float& value, float low, float high) { value = std::clamp(value, low, high); }
// Converts the bounds to the element type, so that whole-number limits also work for arrays of
// floats.
template <class T, size_t count, class Bound>
void within(std::array<T, count>& values, Bound low, Bound high) {
    for (T& value : values) within(value, T(low), T(high));
}
/// Rounds to the nearest of the steps that the settings offer.
template <class T>
void snap(T& value, std::initializer_list<T> steps) {
    auto distance = [&](T step) { return std::abs(double(value) - double(step)); };
    // On a tie the earlier step wins: 4 cars are as far from 3 as from 5 and become 3.
    value = *std::min_element(steps.begin(), steps.end(), [&](T a, T b) { return distance(a) < distance(b); });
}
/// Shortens a UTF-8 text to at most `bytes` bytes, without cutting a character in two.
void shorten(std::string& text, size_t bytes) {
    if (text.size() <= bytes) return;
    while (bytes && (text[bytes] & 0xC0) == 0x80) bytes--;
    // With a limit of 120 and a two-byte character at 119 and 120, the loop steps back to 119 and
    // the whole character goes.
    text.resize(bytes);
}

constexpr int most = 1'000'000'000;
constexpr int hats = 22, ears = 6;

/// Limits the player's looks, which `User` and `EnvData` have in common.
template <class Record>
void fitLooks(Record& r) {
    // Must come first, since the sex selects the ranges below.
    within(r.sex, 0, 1);
    bool girl = r.sex == 0;
    within(r.model, 0, girl ? 7 : 0);
    within(r.hairNo, girl ? 1 : 0, girl ? 67 : 9);
    within(r.hairColor, 0, girl ? 12 : 4);
    within(r.eyeColor, 0, girl ? 12 : 9);
    within(r.cosNo, 0, girl ? 59 : 12);
    within(r.megane, 0, 6);
    // The valid codes have gaps, so clamping won't do: 104 becomes 0, not 103.
    bool known = (r.clubNo >= 0 && r.clubNo <= 10) || (r.clubNo >= 100 && r.clubNo <= 103) || r.clubNo == 110;
    if (!known) r.clubNo = 0;
}

// Refusing a slash keeps names from reaching into subfolders, so "kagu/" furniture can't pass as
// an accessory.
bool isThing(const std::string& name) { return name.find('/') == std::string::npos && modelExists(name); }
bool isFurniture(const std::string& name) { return modelExists("kagu/" + name); }
}  // namespace

void fit(EnvData& r) {
    fitLooks(r);
    within(r.hatNo, 0, hats);
    within(r.nekoMimi, 0, ears);
    within(r.soxNo, 0, 10);
    within(r.height, 0.7f, 1.15f);
    // The lower limit is -1 because that marks a colour as unset.
    for (auto* colour :
         {&r.hairR, &r.hairG, &r.hairB, &r.ShairR, &r.ShairG, &r.ShairB, &r.clothR, &r.clothG, &r.clothB, &r.clothR2,
          &r.clothG2, &r.clothB2, &r.clothR3, &r.clothG3, &r.clothB3, &r.eyeR, &r.eyeG, &r.eyeB})
        within(*colour, -1, 1);
    for (std::string& name : r.acceList)
        if (!isThing(name)) name.clear();

    within(r.axis, 0, 1);
    within(r.ZombieSpawn, 0, 4);
    within(r.playCount, 0, most);
    within(r.rotateSpeed, 0, 10);
    within(r.cameraSpeed, 0.2f, 1.5f);
    within(r.autoCameraSpeed, 0, 10);
    within(r.zombieKillerCount, 0, most);
    within(r.email, 0, 1);
    within(r.lockItem, 0, 1);
    within(r.greenTimer, 0, 1800);
    within(r.quality, 0, 2);
    within(r.polMax, 0, 5);
    within(r.chatRoomNo, 0, 4);
    within(r.ghostMax, 3, 10);
    snap(r.vol1, {0.f, 0.3f, 0.7f, 1.f});
    snap(r.vol2, {0.f, 0.3f, 0.7f, 1.f});
    within(r.uniform, 0, 10);
    within(r.uniform2, 0, 7);
    snap(r.cars, {0, 3, 5, 7, 10, 15});
    within(r.flyMode, 0, 1);
    within(r.fpsMode, 0, 1);
    within(r.aim, 0, 1);
    // The type is spelled out because int64_t and long long can be different types, which
    // std::clamp wouldn't accept together.
    r.kujiTimer2 = std::clamp<int64_t>(r.kujiTimer2, 0, 1LL << 40);
    for (std::string* name : {&r.userName, &r.chatUserName, &r.loverName}) shorten(*name, 120);
    shorten(r.uuid, 36);
    bool plain = std::all_of(r.uniqueStr.begin(), r.uniqueStr.end(), [](char c) {
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    });
    // The length test is needed besides `plain`, which is true for an empty text.
    if (r.uniqueStr.size() < 3 || !plain) r.uniqueStr.clear();  // a new one is made at start
    shorten(r.uniqueStr, 36);

    for (size_t i = 0; i < r.kaguList.size(); i++) {
        if (!isFurniture(r.kaguList[i])) r.kaguList[i].clear();
        for (auto* place : {&r.kaguX, &r.kaguY, &r.kaguZ}) within((*place)[i], -10'000, 10'000);
        // Keeps the sign: 725 becomes 5 and -370 becomes -10.
        r.kaguAngY[i] = std::fmod(r.kaguAngY[i], 360.f);
    }
    within(r.shopMoney, 0, most);
    within(r.shopPopular, -most, most);
}

void fit(MissionData& r) {
    within(r.GP, 0, most);
    within(r.locked, 0, 2);
}

void fit(User& r) {
    fitLooks(r);
    within(r.day, 0, 1'000'000);
    within(r.ZombieSpawn, 0, 4);
    within(r.reputation, -100, 700);
    within(r.money, 0, most);
    within(r.inteli, 0, most);
    within(r.hpMax, 0, most);
    // A bad slot becomes "none"; clamping would turn 70 into a love for slot 69.
    for (int& lover : r.lover)
        if (lover < 0 || lover >= int(r.lover.size())) lover = -1;
}

void fit(User2& r) {
    within(r.hatNo, 0, hats);
    within(r.nekoMimi, 0, ears);
}

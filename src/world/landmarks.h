// The landmarks of the world by their fixed numbers, and who owns which of the shared seats.
#pragma once
#include <vector>

#include "engine/scene/component.h"

class Main;

/// On "/Main2". Each list holds the children of the child that bears its name: landmarks by the number their name
/// begins with, the others in their order. A landmark that is a thing holds it as its only child.
class Main2 final : public Component {
public:
    Ref<Main> main;
    std::vector<ObjectRef> wayPoints;
    std::vector<ObjectRef> libChairs, mensToilets, CouncilChairs, SeaChairs, BathChairs, BathChairs2, BuffetsChairs;
    /// Slot of each seat's owner, -1 free.
    std::vector<int> libChairsOwn, mensToiletsOwn, CouncilChairsOwn, SeaChairsOwn, BathChairsOwn, BathChairsOwn2,
        BuffetsChairsOwn;
    std::vector<ObjectRef> BuffetsFoods;  ///< dishes of the buffet
    std::vector<ObjectRef> pat;           ///< steam of the hot spring
    float timer = 1;                      ///< until the next look at who has left its seat

    void onStart() override;
    void onFrame() override;

private:
    void freeSeats(const std::vector<ObjectRef>& seats, std::vector<int>& owners, float reach);
};

/// A landmark by its fixed number; none where the world has none.
inline ObjectRef landmark(const Ref<Main2>& main2, size_t number) {
    return main2 && number < main2->wayPoints.size() ? main2->wayPoints[number] : nullptr;
}

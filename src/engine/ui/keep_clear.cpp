// Keeps texts over the game off faces and boards.
#include "engine/render/camera.h"
#include "engine/ui/labels.h"
#include "engine/ui/parts.h"

namespace {
/// Belongs on a text in the lower middle of the screen. If the text would cover a board, or the face or chest of
/// somebody who matters, it moves into the widest gap beside them and gets shorter lines. It stays there for 2 s at
/// least, or it would jump to and fro.
class KeepClear final : public Component {
public:
    void onStart() override {
        widget_ = object().get<Widget>();
        text_ = object().get<Text>();
        usual_ = widget_->offset.x, widest_ = widget_->extent.x;
    }

    void onLateFrame() override {
        constexpr long often = 6;  // frames between two checks
        constexpr double calm = 2;
        const bool isNew = text_->text() != last_;
        if (isNew) last_ = text_->text(), stand(usual_, widest_);
        if (last_.empty() || (!isNew && frameNumber() % often) || !UiParts::of(object()).shown) return;
        const std::vector<Place> taken = lookRound();
        const bool mayReturn = widget_->offset.x != usual_ && timeNow() > movedAt_ + calm;
        if (isClear(taken) && !mayReturn) return;
        stand(usual_, widest_);
        if (!isClear(taken)) stepAside(taken);
    }

private:
    static std::vector<Place> lookRound() {
        constexpr float chest = 2;  // height of the chest, in heights of a face
        std::vector<Place> taken = labels::boards();
        if (const Ref<Camera> camera = Camera::main())
            for (Place face : labels::facesIn(*camera)) {
                face.low.y -= chest * face.size().y;
                taken.push_back(face);
            }
        return taken;
    }

    bool isClear(const std::vector<Place>& taken) const {
        const Place here = UiParts::of(object());
        return std::none_of(taken.begin(), taken.end(), [&](const Place& one) { return one.meets(here); });
    }

    void stand(float x, float width) { widget_->offset.x = x, widget_->extent.x = width; }

    void stepAside(std::vector<Place> taken) {
        constexpr float rim = 24, gap = 10, narrowest = 275;
        const Place screen = UiParts::canvas();
        const float u = screen.unit;
        Place row = UiParts::of(object());  // with shorter lines, the text is higher
        row.low.x = screen.low.x + rim * u, row.high.x = screen.high.x - rim * u;
        row.high.y = row.low.y + widget_->extent.y * u;
        std::erase_if(taken, [&](const Place& one) { return !one.meets(row); });
        std::sort(taken.begin(), taken.end(), [](const Place& a, const Place& b) { return a.low.x < b.low.x; });

        vec2 widest(0);
        float from = row.low.x;
        auto endGap = [&](float to) {
            if (to - from > widest.y - widest.x) widest = {from, to};
        };
        for (const Place& one : taken) {
            endGap(one.low.x - gap * u);
            from = std::max(from, one.high.x + gap * u);
        }
        endGap(row.high.x);
        const float room = (widest.y - widest.x) / u;
        if (room < narrowest) return;
        stand(((widest.x + widest.y) / 2 - screen.middle().x) / u, std::min(room, widest_));
        movedAt_ = timeNow();
    }

    Ref<Widget> widget_;
    Ref<Text> text_;
    std::string last_;
    float usual_ = 0, widest_ = 0;  ///< place and width when nothing is in the way
    double movedAt_ = 0;
};
const ComponentType<KeepClear> type("KeepClear");
}  // namespace

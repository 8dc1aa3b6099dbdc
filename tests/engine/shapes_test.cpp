/*
 * Feeds short JSON texts to a Renderer and checks the mesh, the colours and the faults that come
 * of them. Every text goes through rendererOf(), which puts a new renderer on a new object, so
 * models share nothing but what the engine itself shares between them.
 */
#include <doctest/doctest.h>

#include <nlohmann/json.hpp>

#include "engine/files/data.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "faults.h"

namespace {
Ref<Renderer> rendererOf(const char* text) {
    static std::vector<std::unique_ptr<Data::Json>> kept;
    // Data receives a bare pointer, so the parsed text is kept for the rest of the program. The
    // unique_ptr keeps its address fixed while the list grows.
    kept.push_back(std::make_unique<Data::Json>(Data::Json::parse(text)));
    Ref<Renderer> made = createObject("Thing")->add<Renderer>();
    made->read(Data(kept.back().get(), nullptr));
    return made;
}
}  // namespace

TEST_CASE("a mesh is built from a list of shapes") {
    Ref<Renderer> table = rendererOf(R"({"shapes": [
        {"box": [1, 0.1, 1], "at": [0, 0.7, 0], "colour": "wood"},
        {"bar": [[-0.4, 0, 0], [-0.4, 0.7, 0]], "colour": "metal", "repeat": {"count": 2, "step": [0.8, 0, 0]}}]})");
    vec3 low, high;
    table->mesh()->bounds(low, high);
    // The bars stand on 0 and the box reaches from 0.7 to 0.8, so its place gives the underside in
    // height but the middle in width.
    CHECK(low.y == doctest::Approx(0));
    CHECK(high.y == doctest::Approx(0.8));
    CHECK(high.x == doctest::Approx(0.5));
    // A box and a bar have 12 triangles each, and the bar is there twice.
    CHECK(table->mesh()->triangles() == 12 + 2 * 12);

    // A placed model can change a colour when it is read again. Other models with that colour keep it.
    Ref<Renderer> other = rendererOf(R"({"shapes": [{"ball": 1, "colour": "wood"}]})");
    Data::Json change = Data::Json::parse(R"({"colours": {"wood": "FF0000"}})");
    table->read(Data(&change, nullptr));
    CHECK(table->material()->palette[0] == 0xFF0000);
    CHECK(other->material()->palette[0] == 0);
}

TEST_CASE("misspelt shapes are reported") {
    // Besides wrong keys and names, this covers a colour change for a colour that no shape uses.
    for (const char* text :
         {R"({"shapes": [{"bxo": 1}]})", R"({"shapes": [{"box": 1, "colour": "wod"}]})",
          R"({"shapes": [{"box": 1, "surface": "wood"}]})", R"({"shapes": [{"box": 1, "colur": "wood"}]})",
          R"({"shapes": [{"box": 1}], "colours": {"wood": "FF0000"}})", R"({"mesh": "no such"})"}) {
        INFO(text);
        // Made anew for each text, so every one must cause a fault of its own.
        ExpectedFaults faults;
        rendererOf(text);
        CHECK(faults.count() > 0);
    }
}

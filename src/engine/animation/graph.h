// Says which parameters lead to which movement. Read once from assets/animation/graph.json.
#pragma once
#include "engine/animation/clips.h"
#include "engine/animation/name_table.h"
#include "engine/base/name.h"

/// What ends an animation state.
enum class Until : uint8_t {
    due,      ///< the parameters ask for another state
    end,      ///< the clip is over
    walking,  ///< the person walks
    fade      ///< nothing but a fade to another state, or a pose that is set
};

struct Graph {
    struct Pose {
        int parameter = -1;
        float value = 0;  ///< that the parameter must have; 0 means any value but 0
        int state = -1, walking = -1, heldState = -1, clock = -1;
        Name held;
        float fade = 0.2f;
        bool endsWalking = false;
    };
    struct Way {
        int parameter = -1, state = -1;
        Until until = Until::due;
        float fade = 0.2f;
        bool upper = false;
    };
    /// An animation state. Its number is its index in `states`.
    struct State {
        const Clip* clip = nullptr;
        const Way* way = nullptr;  ///< how `fadeTo` enters it; points into the lists below
        bool legsStay = false;     ///< gestures move only the upper body while it plays
    };

    int start = 0, walk = -1, run = -1, getUp = -1;
    float fade = 0.2f, patience = 0.5f;
    std::vector<std::pair<float, int>> moves;
    std::vector<Pose> poses, upperPoses;
    std::vector<Way> gestures, named;
    std::vector<State> states;
    std::vector<std::pair<int, float>> numbers;  ///< parameters that don't begin at 0

    const Way* gesture(int parameter) const {
        for (const Way& way : gestures)
            if (way.parameter == parameter) return &way;
        return nullptr;
    }

    /// The graph for a kind of body: "person", "goat", "cat" ... An unknown kind is reported, and moves like a person.
    static const Graph& of(std::string_view kind);
    // Parameters and states have the same numbers in all graphs.
    static NameTable& parameters();
    static NameTable& stateNames();
};

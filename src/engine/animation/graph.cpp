/*
 * Builds the movement graphs of all kinds of body from one data file, at the first call of
 * Graph::of. A Reader for each kind turns names into numbers from two tables that all graphs
 * share, and looks up a clip for each state. Because the numbers are shared, the `states` of one
 * graph can have entries without a clip that belong to another kind, and users have to check for
 * that, as Movement::take does.
 */
#include "engine/animation/graph.h"

#include <map>

#include "engine/base/log.h"
#include "engine/files/data.h"

NameTable& Graph::parameters() {
    static auto* table = new NameTable;
    return *table;
}
NameTable& Graph::stateNames() {
    static auto* table = new NameTable;
    return *table;
}

namespace {
class Reader {
public:
    explicit Reader(bool animal) : animal_(animal) {}

    Graph read(const Data& data) {
        Graph& g = graph_;
        // Has to be read before the rows below, which fall back on it.
        g.fade = data.number("fade", g.fade);
        g.patience = data.number("patience", g.patience);
        g.start = state(data, data.text("start"));
        if (data.has("getUp")) g.getUp = state(data, data.text("getUp"));
        for (auto& [name, value] : data.field("numbers").fields())
            g.numbers.emplace_back(Graph::parameters().add(name), value.asNumber());
        // Movement::dueState takes the last row whose speed is reached, so the rows must go from
        // slow to fast.
        for (const Data& row : data.field("moves").list())
            g.moves.emplace_back(row.number("speed"), state(row, row.text("state")));
        if (g.moves.empty()) g.moves.emplace_back(0.f, g.start);
        // Only a list of exactly three has a walk and a run. Otherwise both stay -1, and Movement
        // plays the clips singly, without gait or breathing.
        if (g.moves.size() == 3) {
            g.walk = g.moves[1].second;
            g.run = g.moves[2].second;
        }
        // The order matters: Movement::due takes the first row that fits.
        for (const Data& row : data.field("poses").list()) g.poses.push_back(pose(row));
        for (const Data& row : data.field("upperPoses").list()) g.upperPoses.push_back(pose(row));
        for (const Data& row : data.field("gestures").list())
            for (const Data& one : row.field("states").list()) {
                std::string name = one.isText() ? one.asText() : one.text("state");
                // A plain text serves as both trigger and state; an object names them separately.
                std::string trigger = one.isText() ? name : one.text("trigger");
                g.gestures.push_back({Graph::parameters().add(trigger), state(one, name), Until::end,
                                      row.number("fade", g.fade), row.text("body") == "upper"});
            }
        for (const Data& row : data.field("named").list())
            for (const Data& one : row.field("states").list()) {
                int number = state(one, one.asText());
                if (row.text("legs") == "stay") g.states[size_t(number)].legsStay = true;
                g.named.push_back({-1, number, until(row), 0, row.text("body") == "upper"});
            }
        // Waits until both lists are complete, because push_back may move their elements. If a
        // state is in both, the gesture wins, as it comes last.
        for (const auto* list : {&g.named, &g.gestures})
            for (const Graph::Way& way : *list) g.states[size_t(way.state)].way = &way;
        // Moving a vector keeps its elements where they are, so the `way` pointers stay valid. In
        // a copy they would point into the old graph.
        return std::move(g);
    }

private:
    int state(const Data& where, const std::string& name) {
        int number = Graph::stateNames().add(name);
        if (graph_.states.size() <= size_t(number)) graph_.states.resize(size_t(number) + 1);
        // The reference holds only because `states` isn't resized again below.
        const Clip*& clip = graph_.states[size_t(number)].clip;
        if (!clip) clip = Clip::find(name, animal_);
        if (!clip) {
            where.complain("there is no clip " + name);
            clip = Clip::all(animal_).front();
        }
        return number;
    }

    static Until until(const Data& row) {
        std::string word = row.text("until");
        if (word == "walking") return Until::walking;
        if (word == "end") return Until::end;
        if (word != "fade") row.complain("a state lasts until walking, end or fade");
        return Until::fade;
    }

    Graph::Pose pose(const Data& row) {
        Graph::Pose p;
        p.parameter = Graph::parameters().add(row.text("set"));
        p.value = row.number("value");
        p.state = state(row, row.text("state"));
        if (row.has("walking")) p.walking = state(row, row.text("walking"));
        if (row.has("clock")) p.clock = Graph::parameters().add(row.text("clock"));
        // Takes exactly two entries, the thing held and the state for it. With any other number
        // heldState stays -1.
        if (std::vector<Data> held = row.field("holding").list(); held.size() == 2) {
            p.held = held[0].asText();
            p.heldState = state(row, held[1].asText());
        }
        p.fade = row.number("fade", graph_.fade);
        p.endsWalking = row.text("ends") == "walking";
        // The mark belongs to the state, so it also counts when the state is entered in another
        // way.
        if (row.text("legs") == "stay")
            for (int s : {p.state, p.walking, p.heldState})
                if (s >= 0) graph_.states[size_t(s)].legsStay = true;
        return p;
    }

    bool animal_;
    Graph graph_;
};
}  // namespace

const Graph& Graph::of(std::string_view kind) {
    static auto* graphs = new std::map<std::string, Graph, std::less<>>;
    if (graphs->empty()) {
        // Must be the first parameter, because Movement takes number 0 for the speed.
        Graph::parameters().add("speed");
        // Reading all kinds together lets Movement size its values by the number of parameters,
        // whichever kind it is for.
        for (auto& [name, data] : Data::load("animation/graph.json").fields())
            graphs->emplace(name, Reader(name != "person").read(data));
    }
    auto found = graphs->find(kind);
    if (found != graphs->end()) return found->second;
    logFault("nothing moves like a " + std::string(kind));
    return (*graphs)["person"];
}

// Reads the tables in assets/tables when the game manager is created.
#include "character/character.h"
#include "core/main_manager.h"
#include "costume/tailor.h"
#include "engine/files/data.h"
#include "items/kinds.h"

namespace {
// Fills both lists in step: entry i of each is the same name in its two forms, so neither may be
// changed alone.
void readNames(const Data& list, std::vector<std::string>& japanese, std::vector<std::string>& second) {
    japanese.clear();
    second.clear();
    for (const Data& name : list.list()) {
        std::vector<std::string> forms = name.texts();
        if (forms.size() != 2) {
            name.complain("a name has two forms");
            // Pads a short row with empty texts and cuts a long one, since a missing entry would
            // shift all later names in one list against the other.
            forms.resize(2);
        }
        japanese.push_back(forms[0]);
        second.push_back(forms[1]);
    }
}

// Adds to what is already there and drops fractions.
void append(std::vector<int>& to, const Data& numbers) {
    for (const Data& one : numbers.list()) to.push_back(int(one.asNumber()));
}
}  // namespace

void Main::onCreate() {
    // The names are read only while the list is empty, whereas the other tables are read on every
    // call.
    if (lnames.empty()) {
        Data names = Data::load("tables/names.json");
        readNames(names.field("given"), lnames, lnamesE);
        readNames(names.field("family"), fnames, fnamesE);
    }

    Data things = Data::load("tables/item_names.json");
    foods = things.field("foods").texts();
    weapons = things.field("weapons").texts();
    items = things.field("items").texts();
    hats = things.field("hats").texts();
    Character::foods = things.field("eatable").texts();
    // These follow the foods of the table, so the positions of the table's own entries don't
    // change.
    for (const std::string& food : furtherFoods()) Character::foods.push_back(food);
    gameItems = things.field("templates").texts();

    for (const Data& row : Data::load("tables/roster.json").field("people").list()) {
        append(nameNo, row.field("name"));
        append(hairEyeColor, row.field("colours"));
        append(revMeganeClubNo, row.field("mirroredGlassesClub"));
        hairNo.push_back(row.whole("hair"));
        // A person without a height adds no entry here, so positions in this list can differ from
        // those in hairNo.
        if (row.has("height")) sincho.push_back(row.number("height"));
    }

    for (const Data& mission : Data::load("tables/missions.json").list()) {
        std::string money = std::to_string(mission.whole("money")), gp = std::to_string(mission.whole("gp"));
        // Each mission takes three texts in a row: its wording, the money and the gp. In a list
        // that starts empty, mission 2, counted from 0, has its wording at 6, its money at 7 and
        // its gp at 8.
        missionJ.insert(missionJ.end(), {mission.text("ja"), money, gp});
        missionE.insert(missionE.end(), {mission.text("second"), money, gp});
    }

    Data tips = Data::load("tables/help_tips.json");
    help = tips.field("help").texts();
    helpE = tips.field("helpE").texts();
    HelpSpa = tips.field("HelpSpa").texts();
    help_iOS = tips.field("help_iOS").texts();
    helpE_iOS = tips.field("helpE_iOS").texts();
    HelpSpa_iOS = tips.field("HelpSpa_iOS").texts();

    fillWardrobe(*this);

    // Both lists begin with Monday at 0 and must keep the same order.
    weekly = {"月", "火", "水", "木", "金", "土", "日"};
    weeklyE = {"Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun"};
}

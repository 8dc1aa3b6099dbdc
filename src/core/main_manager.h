// The game manager: one component on "/Main", and the state of the whole game. Made of one plain struct for each
// subject, as `Character` is. What is static outlives a scene.
#pragma once
#include "combat/horror.h"
#include "core/cast.h"
#include "core/channels.h"
#include "core/ferris_wheel.h"
#include "core/school_day.h"
#include "core/sound_numbers.h"
#include "core/start_up.h"
#include "core/switches.h"
#include "core/weather.h"
#include "costume/wardrobe.h"
#include "items/item_tables.h"
#include "npc/clubs.h"
#include "player/cameras.h"
#include "player/pads.h"
#include "services/online.h"
#include "services/saved_records.h"
#include "town/services.h"
#include "ui/black_boards.h"
#include "ui/panels.h"
#include "world/things.h"

class Character;
class Main2;

class Main final : public Component,
                   public SoundNumbers,
                   public Switches,
                   public Cast,
                   public SchoolDay,
                   public Weather,
                   public StartUp,
                   public Channels,
                   public FerrisWheel,
                   public Clubs,
                   public Services,
                   public Horror,
                   public Wardrobe,
                   public Cameras,
                   public Pads,
                   public Panels,
                   public BlackBoards,
                   public SavedRecords,
                   public Online,
                   public Things,
                   public ItemTables {
public:
    static constexpr int maxPlayer = 70;  ///< slots whose data a saved game holds

    // --- core/
    void onCreate() override;

    // --- npc/

    // --- player/

    // --- items/

    // --- combat/

    // --- town/

    // --- costume/

    // --- ui/

    // --- services/

    // --- world/
};

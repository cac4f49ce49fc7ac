/*
 * Renders the game's separate PNG pictures and hands them to an Output under the address by which
 * they are asked for. The methods that take an Output choose addresses, sizes and contents; the
 * others draw on a canvas that Shapes.Picture passes to a callback. Fixed first collects its
 * pictures as actions and then runs them in parallel, while the other entry points draw at once.
 * Scene, Thing and Emblem leave the canvas scaled and Round leaves it clipped, so a caller that
 * goes on drawing in pixels has to save and restore around them.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Pictures that screens ask for by address, outside the atlas.</summary>
public static class Pictures
{
    private const string Common = "UIs/01_Common/", Tactics = "UIs/02_Tactics/", Story = "UIs/03_Scenario/", Images = "UIs/00_Images/";

    /// <summary>Above a page's text, of which the first lines must be seen.</summary>
    private const int PageHeight = 256;

    /// <summary>
    /// The mood that Card and Face fall back to when they are given null.
    /// </summary>
    private static readonly Mood calm = Mood.All[0];

    /// <summary>In place of a picture that can't be loaded: a card with its folder's sign. Players see it, so it says nothing.</summary>
    public static byte[] StandIn(string address, int width = 256, int height = 256) =>
        Shapes.Picture(width, height, canvas => StandIn(canvas, address, width, height));

    public static void StandIn(SKCanvas canvas, string address, int width, int height)
    {
        // Without a slash LastIndexOf gives -1, so the slice starts at 0 and takes the whole
        // address.
        var name = address[(address.LastIndexOf('/') + 1)..];
        ReadOnlySpan<SKColor> tints = [Palette.Teal, Palette.Coral, Palette.Sun, Palette.Plum, Palette.Leaf, Palette.Rose, Palette.Slate];
        // The hash is computed here because string.GetHashCode differs from one process to the
        // next, and a card should keep its colour from build to build. A name of the single letter
        // A gives 17 * 31 + 65 = 592, and 592 % 7 = 4 picks Leaf. Another number of tints would
        // recolour most cards.
        var tint = tints[(int)(name.Aggregate(17u, (sum, letter) => sum * 31 + letter) % (uint)tints.Length)];
        canvas.Clear(tint.Lit(0.55));
        Stripes(canvas, width, height, tint.Lit(0.42));
        var size = Math.Min(width, height) * 0.5f;
        // The sign takes half of the shorter side and is centred. On a card of 404 by 456 it is
        // 202 wide and starts at (101, 127).
        Icons.Glyph(canvas, "glyph." + Sign(address), (width - size) / 2, (height - size) / 2, size, Palette.White);
    }

    /// <summary>
    /// Searches the whole address, folders included and case ignored, and takes the first entry
    /// that matches, so the order of the table decides. `01_Character/Skill_Portrait_Error` gets
    /// User and not Bolt, because Character stands before Skill; `06_Raid/Portrait_Raidboss_Error`
    /// gets User as well, but `06_Raid/Raidboss_BG_Error` gets Fire. A new entry that is part of a
    /// more general word belongs above it.
    /// </summary>
    private static string Sign(string address)
    {
        ReadOnlySpan<(string Part, string Sign)> signs =
        [
            ("Character", "User"), ("Portrait", "User"), ("Equip", "Bag"), ("Weapon", "Swords"), ("Skill", "Bolt"), ("Shop", "Cart"),
            ("Goods", "Cart"), ("Cafe", "Sofa"), ("School", "School"),
            ("Campaign", "Map"), ("Stage", "Flag"), ("Raid", "Fire"), ("PVP", "Trophy"), ("Rank", "Medal"), ("Event", "Star"),
            ("Scenario", "Book"), ("Replay", "Book"), ("Lobby", "Heart"),
            ("Formation", "Team"), ("Gacha", "Ticket"), ("Enemy", "Aim"),
        ];
        foreach (var (part, sign) in signs)
            if (address.Contains(part, StringComparison.OrdinalIgnoreCase))
                return sign;
        // Reached when no part occurs in the address, so every address has a sign.
        return "Info";
    }

    private static void Stripes(SKCanvas canvas, float width, float height, SKColor color)
    {
        // Stripe and gap are equally wide, hence the advance by two steps. The lower limit of 24
        // keeps stripes on low pictures from becoming too fine: a height of 256 gives 51.2, one of
        // 100 gives 24.
        var step = Math.Max(24, height / 5);
        // Stripes lean to the right by 0.45 of the height, so those that begin left of the picture
        // still cross it. Starting at minus the height covers the upper left corner too.
        for (var x = -height; x < width + height; x += step * 2)
            canvas.Fill(FormattableString.Invariant(
                $"M{x} {height} L{x + height * 0.45f} 0 L{x + height * 0.45f + step} 0 L{x + step} {height}Z"), color);
    }

    /// <summary>Two flat planes and a disc, as behind every portrait.</summary>
    public static void Ground(SKCanvas canvas, SKColor color, float width, float height)
    {
        // Clear fills only the current clip, so after Round the corners outside it stay untouched.
        canvas.Clear(color);
        canvas.Fill(FormattableString.Invariant($"M0 {height * 0.66f} L{width} {height * 0.33f} L{width} {height} L0 {height}Z"),
            Palette.Paper.Alpha(0.27));
        canvas.Fill(FormattableString.Invariant($"O {width / 2} {height * 0.42f} {width * 0.4f} {width * 0.4f}"),
            Palette.Paper.Alpha(0.35));
        // A triangle of 28 dots in the lower left corner: seven in the bottom row and one fewer in
        // each row above. Sizes and distances are fractions of the width, and the radius shrinks
        // from 0.014 to 0.0056 of it, so the pattern keeps its look at other sizes.
        for (var row = 0; row < 7; row++)
            for (var column = 0; column < 7 - row; column++)
            {
                var dot = width * (0.014f - row * 0.0014f);
                canvas.Fill(FormattableString.Invariant(
                    $"O {width * (0.04f + column * 0.045f)} {height - width * (0.04f + row * 0.045f)} {dot} {dot}"), Palette.White.Alpha(0.5));
            }
    }

    /// <summary>Draws a character so that the point (x, y) of the portrait's units lies in the middle of the picture.</summary>
    internal static void Place(SKCanvas canvas, Character who, Mood mood, float width, float height, float x, float y, float scale)
    {
        // The calls read from the bottom up for a point of the portrait: (x, y) is moved to the
        // origin, scaled there, and the origin is then put in the middle of the picture. In
        // another order the scale would also stretch the offsets. Callers that want the figure off
        // centre pass a width other than the picture's, since half of it is where x lands.
        canvas.Save();
        canvas.Translate(width / 2, height / 2);
        canvas.Scale(scale);
        canvas.Translate(-x, -y);
        Portraits.Draw(canvas, who, mood);
        canvas.Restore();
    }

    /// <summary>
    /// Gives the encoded picture to callers that don't write to an Output; the drawing itself is
    /// the overload below.
    /// </summary>
    public static byte[] Card(Character who, int width, int height, Mood? mood = null) =>
        Shapes.Picture(width, height, canvas => Card(canvas, who, width, height, mood));

    public static void Card(SKCanvas canvas, Character who, int width, int height, Mood? mood = null)
    {
        Ground(canvas, who.Ground, width, height);
        // 620 units of the portrait fill the height, whatever the size. At a height of 456 the
        // scale is about 0.735, and the visible part reaches from 8 to 628 around the middle at
        // 318.
        Place(canvas, who, mood ?? calm, width, height, 256, 318, height / 620f);
    }

    /// <summary>Portraits lie on cards, which have no sharp corners.</summary>
    internal static SKCanvas Round(SKCanvas canvas, float width, float height, float radius)
    {
        // The clip is not saved here, so it holds for all later drawing until the caller restores
        // the canvas. Round must therefore come before the drawing it is to cut. It returns the
        // canvas it was given, which lets it stand as an argument inside another call.
        using var corners = new SKRoundRect(new SKRect(0, 0, width, height), radius);
        canvas.ClipRoundRect(corners, SKClipOperation.Intersect, true);
        return canvas;
    }

    /// <summary>The face alone; it must be known at 64 pixels.</summary>
    public static void Face(SKCanvas canvas, Character who, int size, Mood? mood = null)
    {
        canvas.Clear(who.Ground);
        canvas.Fill(FormattableString.Invariant($"M0 {size * 0.7f} L{size} {size * 0.35f} L{size} {size} L0 {size}Z"),
            Palette.Paper.Alpha(0.3));
        // 340 units fill the square, against the 620 of a card, so the face is nearly twice as
        // large. For enemies the middle lies 14 units higher in the portrait. At 64 pixels the
        // scale is about 0.19.
        Place(canvas, who, mood ?? calm, size, size, 256, who.IsEnemy ? 262 : 276, size / 340f);
    }

    /// <summary>
    /// Draws all pictures of one character, at once and in the calling thread. Enemies get those
    /// that are addressed by Id at the top; the pictures after the early return are for students,
    /// and part of them are addressed by Number instead.
    /// </summary>
    public static void Character(Output output, Character who)
    {
        void Add(string address, int width, int height, Action<SKCanvas> draw) =>
            output.Add(address, "png", Shapes.Picture(width, height, draw));

        var portrait = Common + "01_Character/Student_Portrait_" + who.Id;
        Add(portrait, 404, 456, canvas => Card(Round(canvas, 404, 456, 30), who, 404, 456));
        Add(portrait + "_Small", 200, 200, canvas => Face(Round(canvas, 200, 200, 26), who, 200));
        // The same card as the portrait but in another mood. An enemy passes null and so keeps the
        // calm one, which makes both pictures alike.
        Add(portrait + "_Collection", 404, 456,
            canvas => Card(Round(canvas, 404, 456, 30), who, 404, 456, who.IsEnemy ? null : Mood.All[1]));
        // Drawn without Ground or Card, so the figure has no coloured card behind it. 720 units
        // fill the height, which shows more of the body than a card does.
        Add(Common + "06_EchelonPortrait/Echelon_Portrait_" + who.Id, 320, 520,
            canvas => Place(canvas, who, calm, 320, 520, 256, 350, 520 / 720f));
        Add(Tactics + "01_Character/Skill_Portrait_" + who.Id, 256, 320,
            canvas => Card(canvas, who, 256, 320, who.IsEnemy ? null : Mood.All[6]));
        Add(Common + "21_EnemyInfo/EnemyInfo_" + who.Id, 320, 320, canvas => Card(canvas, who, 320, 320));
        Add("Icon/Character_" + who.Id, 64, 64, canvas => Face(canvas, who, 64));
        // What follows belongs to students only: memories, favour, companions and lobby pictures.
        if (who.IsEnemy)
            return;
        Add(Common + "03_NonEquipment/Item_Icon_Memory_" + who.Number, 192, 192, canvas => Piece(canvas, who));
        // The heart carries a smaller face than the crystal, 78 against 98 pixels, and holds it
        // higher, at 78 from the top instead of 96.
        Add(Common + "03_NonEquipment/FavorExp_Icon_" + who.Number, 192, 192,
            canvas => Holding(canvas, "Heart", Palette.Rose, who, 78, 78));
        Add(Images + "SchoolMap/Companion_" + who.Number, 640, 736, canvas => Place(canvas, who, Mood.All[6], 640, 736, 256, 250, 0.9f));
        // Both sizes come from one drawing, as Memory takes only the width and scales all else
        // from it.
        Add(Common + "08_Lobbyillust/LobbyIllust_Icon_" + who.Id, 480, 270, canvas => Memory(canvas, who, 480));
        Add(Common + "08_Lobbyillust/LobbyIllust_Icon_" + who.Id + "_Small", 240, 135, canvas => Memory(canvas, who, 240));
    }

    /// <summary>A crystal of her colour that holds her face: in a bag many lie side by side.</summary>
    private static void Piece(SKCanvas canvas, Character who) => Holding(canvas, "Stone", who.Ground, who, 96, 98);

    /// <summary>`middle` is where her face lies, from above.</summary>
    private static void Holding(SKCanvas canvas, string thing, SKColor color, Character who, float middle, int face)
    {
        const int size = 192;
        // Thing leaves a scale behind; without the restore, the face and its rim would be placed
        // in the item's units.
        canvas.Save();
        Thing(canvas, thing, color, size);
        canvas.Restore();
        // Moves the origin to the upper left corner of the face. For a face of 78 at a middle of
        // 78 that is (57, 39), so it covers 57 to 135 across and 39 to 117 down. This shift is not
        // undone, so Holding has to be the last thing drawn.
        canvas.Translate((size - face) / 2f, middle - face / 2f);
        // The rim reaches 5 pixels beyond the face and is drawn before Round, whose clip would cut
        // it away. The halves are integer divisions, so `face` should be even, as 78 and 98 are.
        canvas.Shape(FormattableString.Invariant($"O {face / 2} {face / 2} {face / 2 + 5} {face / 2 + 5}"), Palette.White, 4);
        // A corner radius of half the side turns the rounded square into a circle.
        Face(Round(canvas, face, face, face / 2f), who, face, Mood.All[1]);
    }

    /// <summary>The player, without a face: every player has another.</summary>
    private static void Teacher(SKCanvas canvas)
    {
        // The clip set here also cuts the shoulders, which are drawn down to 270 in a picture 256
        // high. All coordinates below are fixed, so the figure fits this size only.
        Ground(Round(canvas, 256, 256, 26), Palette.Teal, 256, 256);
        canvas.Shape("M22 270 C22 196 66 178 104 172 L152 172 C190 178 234 196 234 270Z", Palette.Navy, 5);
        canvas.Shape("M100 170 L128 224 L156 170 L128 184Z", Palette.White, 4);
        canvas.Shape("M120 192 L136 192 L142 250 L128 264 L114 250Z", Palette.Coral, 4);
        canvas.Shape("O 128 108 54 62", Palette.Sand, 5);
        canvas.Shape("M70 108 C58 30 198 30 186 108 C176 74 150 66 128 82 C108 66 82 76 70 108Z", Palette.Cocoa, 5);
    }

    private static void Memory(SKCanvas canvas, Character who, float width)
    {
        // A picture made for this character goes first; the others get a place and a portrait put
        // together below.
        if (MemoryPicture.Of(who) is MemoryPicture own)
        {
            own.Still(canvas, width);
            return;
        }
        // From here on the units are those of Scenery, so the offsets below hold for each width
        // that is asked for.
        canvas.Scale(width / Scenery.Width);
        // The place follows from the letters of the Id, which keeps it the same from build to
        // build: Ren gives 82 + 101 + 110 = 293, and the remainder by the number of places is the
        // index. Adding a place to Scenery.All moves many characters to another one.
        Scenery.Draw(canvas, Scenery.All[who.Id.Sum(letter => letter) % Scenery.All.Length].Name);
        Place(canvas, who, Mood.All[1], 1920, 1080, 256, 290, 1.5f);
    }

    /// <summary>Currencies and items: their address, which the atlas also has as a name, the drawing and its colour.</summary>
    internal static readonly (string Address, string Item, SKColor Color)[] Things =
    [.. new[]
    {
        ("Currency_Icon_Gold", "Gold", Palette.Sun), ("Currency_Icon_Gem", "Gem", Palette.Sky),
        ("Currency_Icon_ActionPoint", "Energy", Palette.Teal), ("Currency_Icon_Exp", "Report", Palette.Sun),
        ("Currency_Icon_AcademyTicket", "Ticket", Palette.Leaf), ("Currency_Icon_ArenaTicket", "Ticket", Palette.Coral),
        ("Currency_Icon_RaidTicket", "Ticket", Palette.Plum), ("Currency_Icon_MasterCoin", "Coin", Palette.Plum),
        ("Item_Icon_Report_0", "Report", Palette.Slate), ("Item_Icon_Report_1", "Report", Palette.Teal),
        ("Item_Icon_Report_2", "Report", Palette.Sun), ("Item_Icon_Report_3", "Report", Palette.Plum),
        ("Item_Icon_Book", "Book", Palette.Coral), ("Item_Icon_Disc", "Disc", Palette.Teal), ("Item_Icon_Stone", "Stone", Palette.Plum),
        ("Item_Icon_Parts", "Parts", Palette.Sun), ("Item_Icon_Chip", "Chip", Palette.Leaf),
        ("Item_Icon_Tape", "Tape", Palette.Coral), ("Item_Icon_Bouquet", "Bouquet", Palette.Coral),
        ("Item_Icon_Cake", "Cake", Palette.Rose), ("Item_Icon_Bear", "Bear", Palette.Sand), ("Item_Icon_Box", "Box", Palette.Teal),
        ("Item_Icon_Coin", "Coin", Palette.Teal), ("Item_Icon_Ticket", "Ticket", Palette.Coral),
        ("Item_Icon_Medal", "Badge", Palette.Slate), ("Item_Icon_BrightMedal", "Badge", Palette.Sun),
        ("Item_Icon_ChaserMark", "Badge", Palette.Coral),
        ("Item_Icon_Pass", "Ticket", Palette.Teal), ("Item_Icon_Invitation", "Invitation", Palette.Coral),
        ("Item_Icon_Spark", "Spark", Palette.Coral), ("Item_Icon_Lantern", "Lantern", Palette.Coral),
        ("Item_Icon_Die", "Die", Palette.Coral), ("Item_Icon_Bell", "Charm", Palette.Sun), ("Item_Icon_Umbrella", "Umbrella", Palette.Teal),
        ("Item_Icon_Stamp", "Invitation", Palette.Slate), ("Item_Icon_Shell", "Shell", Palette.Coral), ("Item_Icon_Wish", "Coin", Palette.Coral),
        ("Item_Icon_Oar", "Badge", Palette.Teal), ("Item_Icon_Whistle", "Ticket", Palette.Sky), ("Item_Icon_Die_Sure", "Die", Palette.Teal),
        ("Item_Icon_Thread", "Thread", Palette.Teal), ("Item_Icon_Rope", "Rope", Palette.Sun),
        ("Item_Icon_Tea", "Teapot", Palette.Teal), ("Item_Icon_Compass", "Compass", Palette.Sun),
        ("Item_Icon_Lunchbox", "Lunchbox", Palette.Coral), ("Item_Icon_Novel", "Novel", Palette.Plum),
        ("Item_Icon_Ball", "Ball", Palette.Coral), ("Item_Icon_Puppet", "Puppet", Palette.Rose),
        ("Item_Icon_Radio", "Radio", Palette.Teal), ("Item_Icon_Brush", "Brushes", Palette.Teal),
        ("Item_Icon_Telescope", "Telescope", Palette.Navy),
        ("Item_Icon_Part_Thin", "Spring", Palette.Sky), ("Item_Icon_Part_Long", "Barrel", Palette.Sky),
        ("Item_Icon_Part_Heavy", "Weight", Palette.Sky), ("Item_Icon_Part_Any", "Nut", Palette.Sky),
    }.Select(static thing => (Common + "03_NonEquipment/" + thing.Item1, thing.Item2, thing.Item3))];

    /// <summary>
    /// Collects the pictures that depend on no argument as actions in `drawn`, and runs them
    /// together in the last line. Until then nothing is rendered, so an unknown student or a
    /// failing drawing shows up only there. The order of the additions matters all the same: Cover
    /// picks its place and student by the length of the list.
    /// </summary>
    public static void Fixed(Output output)
    {
        // Renders and stores one picture. It is called from inside the queued actions, so `output`
        // receives calls from several threads at once.
        void Add(string address, int width, int height, Action<SKCanvas> draw) =>
            output.Add(address, "png", Shapes.Picture(width, height, draw));
        var drawn = new List<Action>();
        void Missing(string address, int width = 256, int height = 256) =>
            drawn.Add(() => output.Add(address, "png", StandIn(address, width, height)));

        // What shows in place of a picture that can't be loaded.
        foreach (var address in new[]
        {
            "01_Character/Student_Portrait_Error_Small", "02_Equipment/Equipment_Icon_Error", "03_NonEquipment/Material_Icon_Error",
            "04_Weapon/Weapon_Error", "06_EchelonPortrait/Parcel_TacticalSupport_Error",
            "06_EchelonPortrait/Echelon_Main_Portrait_Error", "06_EchelonPortrait/Echelon_Main_Portrait_Null",
            "07_EchelonFormation/Formation_Icon_Error", "08_Lobbyillust/LobbyIllust_Icon_Error", "16_CafeItem/CafeItem_Icon_Error",
            "21_EnemyInfo/EnemyInfo_Error", "26_ShopContent/Goods_Icon_Error",
        })
            Missing(Common + address);
        // The sizes given here and for the skill portrait are those that Character uses, so the
        // card takes the same room as the picture it replaces.
        Missing(Common + "01_Character/Student_Portrait_Error", 404, 456);
        drawn.Add(() => Add(Common + "06_EchelonPortrait/Echelon_Main_Portrait_Teacher", 256, 256, Teacher));
        Missing(Tactics + "01_Character/Skill_Portrait_Error", 256, 320);
        Missing(Tactics + "06_Raid/Portrait_Raidboss_Error");
        Missing(Tactics + "06_Raid/Raidboss_BG_Error", 960, 540);
        // Appends to the same list and receives the local Add, so these pictures join the parallel
        // run at the end.
        RaidPictures.Add(drawn, Add);

        // A foreach variable is new in each round, so the actions may capture it directly; the for
        // loops further down need a copy.
        foreach (var (address, item, color) in Things)
            drawn.Add(() => Add(address, 192, 192, canvas => Thing(canvas, item, color, 192)));
        // The teacher's office, the boat school, the observatory and the hill of the new year.
        foreach (var (place, school) in new[] { (1, "Aldermoor"), (2, "Brightwater"), (3, "Glasswick"), (8091, "Aldermoor") })
        {
            // D2 pads to two digits and cuts nothing: 1 becomes 01, while 8091 stays as it is. The
            // same emblem goes to two addresses.
            drawn.Add(() => Add($"{Common}03_NonEquipment/LocationExp_Icon_{place:D2}", 192, 192, canvas => Emblem(canvas, school, 192)));
            drawn.Add(() => Add($"{Images}SchoolMap/LocationRank_Icon_{place:D2}", 192, 192, canvas => Emblem(canvas, school, 192)));
        }
        // The type is written with its namespace because this class has a method named Character,
        // which would hide it in an expression.
        foreach (var who in ContentBuilder.Character.All.Value.Where(static who => !who.IsEnemy))
            drawn.Add(() => Add($"{Common}02_Equipment/Gear_Icon_{who.Number}", 192, 192,
                canvas => Thing(canvas, who.Word("keepsake", "Charm"), who.Color("keepsake", "sun", 1), 192)));
        foreach (var slot in new[] { "Bag", "Hat", "Gloves", "Shoes", "Badge", "Hairpin", "Charm", "Watch", "Necklace" })
            for (var tier = 1; tier <= 4; tier++)
            {
                // The action runs after the loop has ended, when `tier` is 5; the copy keeps the
                // value of this round.
                var step = tier;
                ReadOnlySpan<SKColor> colors = [Palette.Slate, Palette.Teal, Palette.Sun, Palette.Plum];
                // The colour is chosen before the action is made, since a lambda can't capture a
                // ReadOnlySpan. Tier 1 takes index 0, Slate, and tier 4 takes Plum; a fifth tier
                // would need a fifth colour.
                var color = colors[step - 1];
                drawn.Add(() => Add($"{Common}02_Equipment/Equipment_Icon_{slot}_Tier{step}", 192, 192,
                    canvas => Thing(canvas, slot, color, 192)));
            }
        // The slice removes the ten characters of `glyph.gun.`, so the address and WeaponPictures
        // get the bare name of the gun. The prefix and the number 10 have to change together.
        foreach (var gun in Recipes.All.Names("glyph.gun."))
            drawn.Add(() => Add($"{Common}04_Weapon/Weapon_Icon_{gun[10..]}", 480, 240, canvas => WeaponPictures.Draw(canvas, gun[10..])));
        // Beside the guns by kind, each student has a weapon of her own, addressed by her Id.
        foreach (var who in ContentBuilder.Character.All.Value.Where(static who => !who.IsEnemy))
            drawn.Add(() => Add($"{Common}04_Weapon/Weapon_Icon_{who.Id}", 480, 240, canvas => WeaponPictures.Draw(canvas, who)));
        // Follows the enum, so a new school gets its icon without a change here, but it needs a
        // colour in Styles and a recipe named `emblem.` plus its name, both of which Emblem asks
        // for.
        foreach (var school in Enum.GetNames<Tables.School>())
            drawn.Add(() => Add($"{Common}11_SchoolIcon/School_Icon_{school.ToUpperInvariant()}", 192, 192,
                canvas => Emblem(canvas, school, 192)));

        // The bullets come from the styles, and the switch only gives each its sign. One that is
        // added there and not here is still drawn, with Aim.
        foreach (var bullet in Styles.Names("bullet"))
            drawn.Add(() => Add($"{Tactics}02_SkillIcon/Combat_Attacktype_{bullet}", 96, 96,
                canvas => Icons.Medal(canvas,
                    "glyph." + (bullet switch
                    {
                        "Explosion" => "Fire",
                        "Pierce" => "Next",
                        "Mystic" => "Star",
                        "Sonic" => "Wave",
                        "Siege" => "Hammer",
                        _ => "Aim"
                    }), Styles.Color("bullet", bullet))));
        drawn.Add(() => Add(Tactics + "02_SkillIcon/Combat_Attacktype_Error", 96, 96,
            canvas => Icons.Medal(canvas, "glyph.Question", Palette.Slate)));
        foreach (var (name, sign, color) in new[]
        {
            ("Skill_Icon_Attack", "Aim", Palette.Coral), ("Skill_Icon_Blast", "Fire", Palette.Coral),
            ("Skill_Icon_Heal", "Healer", Palette.Leaf), ("Skill_Icon_Shield", "Shield", Palette.Teal),
            ("Skill_Icon_Buff", "Up", Palette.Sun),
            ("Skill_Icon_Debuff", "Down", Palette.Plum), ("Skill_Icon_Speed", "Fast", Palette.Teal),
            ("Skill_Icon_Critical", "Star", Palette.Sun), ("Skill_Icon_Area", "Wave", Palette.Navy),
            ("Skill_Icon_Summon", "Team", Palette.Plum), ("Skill_Error_ExSkill", "Bolt", Palette.Slate),
        }) drawn.Add(() => Add(Tactics + "02_SkillIcon/" + name, 160, 160, canvas => Skill(canvas, sign, color)));

        // A name without a suffix carries the Korean word and one with `_Jp` the Japanese; TSS and
        // the dash have one picture each.
        foreach (var (name, word, color) in new[]
        {
            ("None", "-", Palette.Slate), ("Main", "메인", Palette.Coral), ("Main_Jp", "メイン", Palette.Coral),
            ("Support", "지원", Palette.Teal), ("Support_Jp", "サポート", Palette.Teal), ("TSS", "TSS", Palette.Plum),
        })
            drawn.Add(() => Add(Images + "ImageFont/ImgFont_" + name, 320, 80,
                canvas => Icons.SlantedWord(canvas, word, 320, 80, 56, color)));
        foreach (var (word, color) in new[] { ("New", Palette.Teal), ("Hot", Palette.Coral), ("Sale", Palette.Sun) })
            drawn.Add(() => Add(Common + "26_ShopContent/ImgFont_Shop_" + word, 200, 90, canvas =>
            {
                canvas.Shape("M24 12 L190 6 L176 74 L10 80Z", color, 5, 6);
                canvas.Write(word.ToUpperInvariant(), 100, 60, 46, Palette.White, Align.Center);
            }));

        for (var tier = 0; tier <= 5; tier++)
        {
            // The first tier is the best: it has the most stars.
            var step = tier;
            ReadOnlySpan<SKColor> colors = [Palette.Slate, Palette.Plum, Palette.Teal, Palette.Sun, Palette.Slate.Lit(0.4),
                Palette.Cocoa.Lit(0.25)];
            var color = colors[step];
            // Step 0 is the odd one: it has its own address and no stars. For the others the stars
            // count down as the step goes up, 6 - 1 = 5 for the first and 6 - 5 = 1 for the last.
            drawn.Add(() => Add(step == 0 ? Common + "18_PVPArena/Icon_Rank_dummy" : $"{Common}30_RaidContent/Raid_RankIcon_0{step}", 192,
                192, canvas => Rank(canvas, step == 0 ? 0 : 6 - step, color)));
        }

        // The campaign's regions, in their order.
        string[] regions = ["Street", "Harbour", "ParkDusk", "HarbourStairs", "FogMarket", "StreetBelow", "WindHill", "TowerAbove"];
        // The position in the array becomes the number in the address, counted from 1: Street is
        // 01 and TowerAbove 08. A region put in the middle renumbers those after it.
        foreach (var (i, region) in regions.Index())
            drawn.Add(() => Add($"{Common}13_CampaignImage/Campaign_Image_{i + 1:D2}", 800, 450, canvas => Scene(canvas, region, 800)));
        drawn.Add(() => Add($"{Story}05_Mode/ChapterBg_1", 992, 250, Volumes));
        drawn.Add(() => Add($"{Story}05_Mode/FChapterBg_1", 992, 250, canvas =>
        {
            // Comes before the scale in Scene and so counts pixels: of a place drawn 992 wide, the
            // strip from 190 to 440 is seen.
            canvas.Translate(0, -190);
            Scene(canvas, "Ferry", 992);
        }));
        drawn.Add(() => Add(Common + "18_PVPArena/Arena_Map_Obscured", 640, 360, canvas =>
        {
            Scene(canvas, "StreetNight", 640);
            // Scene has left its scale on the canvas, while the glyph is placed in pixels: 250 +
            // 70 and 110 + 70 put its middle at (320, 180), the centre of the picture.
            canvas.ResetMatrix();
            canvas.DrawColor(Palette.Ink.Alpha(0.62), SKBlendMode.SrcOver);
            Icons.Glyph(canvas, "glyph.Question", 250, 110, 140, Palette.White);
        }));
        for (var i = 0; i < 6; i++)
        {
            // Copied for the action, which runs when `i` is already 6.
            var number = i + 1;
            string[] grounds = ["Street", "Harbour", "Park", "StreetNight", "HarbourNight", "ParkDusk"];
            drawn.Add(() => Add($"{Common}18_PVPArena/Arena_Map_{number:D2}", 640, 360, canvas => Scene(canvas, grounds[number - 1], 640)));
        }
        for (var i = 1; i <= 5; i++)
        {
            var place = i;
            SKColor[] cloths = [Palette.Sun, Palette.Coral, Palette.Plum, Palette.Teal, Palette.Slate];
            // The first place gets five stars, for which Pennant also draws the trophy, and the
            // fifth gets one.
            drawn.Add(() => Add($"{Common}18_PVPArena/Arena_RankIcon_{place:D2}", 192, 192, canvas => Pennant(canvas, 6 - place, cloths[place - 1])));
        }
        // The film that a television of the cafe shows.
        drawn.Add(() => Add($"{Common}16_CafeItem/Photo_MovieCG/Photo_MovieCG_23", 960, 540, canvas => Scene(canvas, "ParkDusk", 960)));
        foreach (var (race, scene, middle, sign, color) in new[] { ("Defense", "Lighthouse", 960, "Shield", Palette.Teal),
            ("Shooting", "Shooting", 760, "Aim", Palette.Coral), ("Destruction", "ScrapHeap", 600, "Hammer", Palette.Plum) })
            drawn.Add(() =>
            {
                // One action writes both pictures of a race: the one with its sign, and the bare
                // place at a smaller size.
                Add($"{Common}19_TimeAttack/TimeAttack_Image_{race}", 800, 450, canvas => Race(canvas, scene, middle, sign, color));
                Add($"{Common}19_TimeAttack/TimeAttack_Image_{race}_Place", 480, 270, canvas => Scene(canvas, scene, 480));
            });
        foreach (var (name, sign, color) in new[]
        {
            ("IronWall", "Shield", Palette.Coral), ("Fury", "Swords", Palette.Coral), ("Endurance", "Heart", Palette.Coral),
            ("Nimble", "Wave", Palette.Coral),
            ("DampPowder", "Drop", Palette.Plum), ("WornBandage", "Healer", Palette.Plum), ("Fog", "Eye", Palette.Plum),
            ("SlowSignal", "Clock", Palette.Plum),
        }) drawn.Add(() => Add($"{Common}19_TimeAttack/Handicap_{name}", 160, 160, canvas => Skill(canvas, sign, color)));

        // `color` holds the name of a rarity here, which Styles turns into a colour when the
        // picture is drawn.
        foreach (var (name, color) in new[] { ("Gacha_BG_R", "R"), ("Gacha_BG_SR", "SR"), ("Gacha_BG_SSR", "SSR"), ("Growth_Bg", "N") })
            drawn.Add(() => Add(Images + "BG/" + name, 960, 540, canvas => Burst(canvas, Styles.Color("rarity", color), 960, 540)));
        // The three kinds share one drawing and differ only in the address, which makes nine
        // pictures.
        foreach (var kind in new[] { "Char", "TSA", "Weapon" })
            foreach (var rarity in new[] { "R", "SR", "SSR" })
                drawn.Add(() => Add($"{Images}Gacha/Img_Gacha_{kind}_{rarity}_Resume", 512, 320,
                    canvas => Icons.SlantedWord(canvas, rarity, 512, 330, 190, Styles.Color("rarity", rarity))));
        // These builders append to the same list. As Cover counts its entries, a picture more or
        // less in any of them also changes which places and students the covers below show.
        RecruitPictures.Add(drawn, Add);
        MenuPictures.Add(drawn, Add);
        CountdownPictures.Add(drawn, Add);
        SchoolPictures.Add(drawn, Add);
        EventPictures.Add(drawn, Add);
        LandPictures.Add(drawn, Add);
        CraftPictures.Add(drawn, Add);
        StickerPictures.Add(drawn, Add);
        foreach (var emotion in new[] { "Heart", "Sweat", "Anger", "Shine", "Question", "Music", "Dots", "Shock" })
            drawn.Add(() => Add($"{Story}03_Emoticon/Emoticon_{emotion}", 192, 192, canvas => Emoticon(canvas, emotion)));
        foreach (var (name, color, sign) in new[]
        {
            ("Menu", Palette.Sky, "Wave"), ("Shop", Palette.Sun, "Cart"), ("Growth", Palette.Leaf, "Up"),
            ("Recruit", Palette.Rose, "Ticket"), ("Mission", Palette.Teal, "Flag"), ("Battle", Palette.Coral, "Swords"),
            ("Story", Palette.Sand, "Book"), ("Raid", Palette.Plum, "Fire"),
        }) drawn.Add(() => Add("UI/Backdrop_" + name, 1480, 832, canvas => Backdrop(canvas, color, sign)));

        // What the operator's pages and the lobby's strip of banners show.
        foreach (var (name, scene, student, kr, jp) in new[]
        {
            ("Welcome", "Harbour", "Tomo", "첫 만남", "はじめての出会い"), ("PickUp", "HarbourDusk", "Ren", "렌과의 만남", "レンとの出会い"),
            ("Harbour", "HarbourNight", "Isolde", "항구의 만남", "港の出会い"), ("Shop", "Street", "Juno", "상점", "ショップ"),
            ("Music", "HarbourNight", "Saffi", "리듬 무대", "リズムの舞台"),
        })
            foreach (var (language, title) in new[] { ("", ""), ("_ko", kr), ("_ja", jp) })
                drawn.Add(() => Add($"Pages/{name}{language}", 640, title == "" ? PageHeight : 360,
                    canvas => StoryCover(canvas, scene, Who(student), title)));

        // Each season gives four pictures: a banner and a title, both in Korean and in Japanese.
        foreach (var (season, student, kr, jp) in new[]
        {
            (1, "Mirae", "첫 일주일", "はじめの一週間"), (2, "Kaya", "첫걸음", "はじめの一歩"), (3, "Saffi", "다음 쪽", "次のページ"),
        })
        {
            foreach (var (language, title) in new[] { ("Kr", kr), ("Jp", jp) })
            {
                drawn.Add(() => Add($"{Images}GuideMission/Banner_{season}_{language}", 640, 360,
                    canvas => StoryCover(canvas, season == 1 ? "Park" : "Classroom", Who(student), title)));
                // Only the words, with no ground behind them; the thick outline has to set them
                // off from whatever lies below. A width of 600 leaves 20 pixels at either side.
                drawn.Add(() => Add($"{Images}GuideMission/Title_{season}_{language}", 640, 140,
                    canvas => canvas.Write(title, 20, 100, 88, Palette.White, outline: 14, outlineColor: Palette.Navy, width: 600)));
            }
        }

        // Covers of the story's volumes and chapters, of events and of what can be replayed.
        string[] students = [.. ContentBuilder.Character.All.Value.Where(who => !who.IsEnemy).Select(who => who.Id)];
        // Queues a cover for which nobody has chosen a place or a student. The address and title
        // are complete strings when they arrive, so callers may use a for variable in them without
        // a copy.
        void Cover(string address, string title)
        {
            // Must be worked out now and not in the action, because the length of the list is the
            // counter: each call adds one entry, so the next cover moves on by five places and one
            // student. With 7 entries queued, the indices are 35 and 7, each reduced by the length
            // of its array. Inside the action the list would be complete, and all covers would
            // look alike.
            var (scene, who) = (Scenery.All[drawn.Count * 5 % Scenery.All.Length].Name, Who(students[drawn.Count % students.Length]));
            drawn.Add(() => Add(address, 640, 360, canvas => StoryCover(canvas, scene, who, title)));
        }

        foreach (var (name, scene, student) in new[]
        {
            ("Main_Volume_1", "HarbourLanterns", "Ren"), ("Main_Volume_2", "OfficeDawn", "Tomo"), ("Main_Volume_3", "ParkNight", "Isolde"),
            ("Main_Volume_4", "Ferry", "Mirae"),
            ("Main_Chapter_1_1", "HarbourFlood", "Ren"), ("Main_Chapter_1_2", "TowerBelow", "Oriel"),
            ("Main_Chapter_2_1", "OfficeDawn", "Juno"), ("Main_Chapter_3_1", "ParkNight", "Isolde"),
            ("Main_Chapter_4_1", "Ferry", "Mirae"),
            ("Sub_Volume_1", "Harbour", "Ren"), ("Sub_Volume_2", "Cafe", "Mirae"), ("Sub_Volume_3", "ClassroomDusk", "Saffi"),
            ("Sub_Volume_4", "ParkNight", "Isolde"),
            ("Sub_Chapter_1_1", "Harbour", "Kaya"), ("Sub_Chapter_2_1", "Cafe", "Wen"), ("Sub_Chapter_3_1", "ClassroomDusk", "Saffi"),
            ("Sub_Chapter_4_1", "ParkNight", "Pell"),
            ("Mini_Volume_1", "StreetNight", "Juno"), ("Mini_Volume_2", "Park", "Wen"), ("Mini_Chapter_1_1", "StreetNight", "Tomo"),
            ("Mini_Chapter_2_1", "Park", "Kaya"), ("Mini_Volume_3", "HarbourDusk", "Kaya"), ("Mini_Chapter_3_1", "HarbourDusk", "Wen"),
        }) drawn.Add(() =>
        {
            // An empty title makes StoryCover leave out the plate. Chapters get a second picture
            // from the same action, volumes don't.
            Add($"{Story}05_Mode/{name}", 640, 360, canvas => StoryCover(canvas, scene, Who(student), ""));
            // Without her, behind the chapter's episodes.
            if (name.Contains("_Chapter_"))
                Add($"{Story}05_Mode/{name}_Place", 480, 270, canvas => Scene(canvas, scene, 480));
        });
        foreach (var type in Enum.GetNames<Tables.ScenarioModeReplayTypes>())
        {
            // The two calls give different pictures, since the first has lengthened the list by
            // one.
            Cover($"{Story}05_Mode/Replay_{type}", "");
            Cover($"{Story}05_Mode/Replay_{type}_Comingsoon", "");
        }
        foreach (var type in Enum.GetNames<Tables.ScenarioContentType>())
        {
            Cover($"{Story}05_Mode/Replay_Contents_{type}", type.ToUpperInvariant());
            Cover($"{Story}05_Mode/Replay_Contents_{type}_EpisodeSelect", "EPISODES");
        }
        for (var number = 1; number <= 3; number++)
        {
            Cover($"{Story}06_Event/Event_Image_{number}", "EVENT");
            // StoryPictures.Covers must hold at least three names, one for each round.
            Cover(StoryPictures.Folder + StoryPictures.Covers[number - 1], "");
            foreach (var language in new[] { "Kr", "Jp" })
                Cover($"{Common}27_EventContent/Enter_Parcel/Event_{number}_{language}", language == "Kr" ? "바다 축제" : "海の祭り");
        }
        foreach (var language in new[] { "Kr", "Jp" })
            Cover($"{Common}27_EventContent/Enter_Parcel/Event_Enter_Archive_{language}", language == "Kr" ? "다시 보기" : "アーカイブ");
        // The pages that tell of a month's events.
        foreach (var (name, scene, student) in new[]
        {
            ("Alleys", "StreetNight", "Oriel"), ("Fair", "ParkNight", "Tomo"), ("Breakwater", "Lighthouse", "Kaya"), ("Quay", "HarbourDusk", "Pell"),
        }) drawn.Add(() => Add($"Pages/{name}", 640, PageHeight, canvas => StoryCover(canvas, scene, Who(student), "")));
        drawn.Add(() => Add("Icon/Birthday", 192, 192, canvas => Thing(canvas, "Cake", Palette.Rose, 192)));

        // One wide sky for each value of Hour; a new value brings its own picture.
        foreach (var hour in Enum.GetValues<Hour>())
            drawn.Add(() => Add("Sky/Sky_" + hour, 2048, 512, canvas => Scenery.Panorama(canvas, hour)));
        drawn.Add(() => Add("UI/Logo", 1000, 430, Title.Logo));
        drawn.Add(() => Add("UI/Title", 1920, 1080, Title.Backdrop));
        // The order of the run is not defined, so no action may need the result of another or
        // share a canvas with it. The call returns when all have ended, and what they throw
        // arrives together in an AggregateException.
        Parallel.ForEach(drawn, draw => draw());
    }

    /// <summary>
    /// Writes a story's background in full size. It shares its name with the method that places a
    /// character, but takes an Output and the name of a place.
    /// </summary>
    public static void Place(Output output, string scene)
    {
        output.Add($"{Story}01_Background/BG_{scene}", "png",
            Shapes.Picture(Scenery.Width, Scenery.Height, canvas => Scenery.Draw(canvas, scene)));
    }

    /// <summary>Behind the team that is to fight there; smaller than a story's place, since the team is looked at.</summary>
    public static void Ground(Output output, string scene) =>
        output.Add($"{Common}06_Formation/{scene}", "png", Shapes.Picture(1440, 810, canvas =>
        {
            // Scenery draws in its own units, so the canvas is scaled first to fill the 1440
            // pixels of width.
            canvas.Scale(1440f / Scenery.Width);
            Scenery.Ground(canvas, scene);
        }));

    /// <summary>Small places: to lie out of focus behind lists, and in one strip for the ways to the fights, so that these open at once.</summary>
    public static void PlacesOnCards(Output output)
    {
        // The order is the order in the strip, where the place at index i lies from 240 * i to 240
        // * i + 240. Whoever cuts the strip apart depends on it.
        string[] fights = ["Park", "Overpass", "Classroom", "Harbour", "HarbourFlood", "StreetFlood", "Lighthouse"];
        output.Add($"{Common}13_CampaignImage/Card_Fights", "png", Shapes.Picture(240 * fights.Length, 254, canvas =>
        {
            foreach (var (i, scene) in fights.Index())
            {
                canvas.Save();
                // The clip has to be set before the shift, or it would move along with the place.
                // It keeps a place, which is wider than its slot, out of the neighbouring ones.
                canvas.ClipRect(SKRect.Create(240 * i, 0, 240, 254));
                // Centres a place 452 wide in a slot of 240, as (452 - 240) / 2 = 106. For index 2
                // the place runs from 374 to 826, and the clip leaves 480 to 720 of it.
                canvas.Translate(240 * i - 106, 0);
                Scene(canvas, scene, 452);
                canvas.Restore();
            }
        }));
        // Overpass and ParkSnow are named by hand in addition to the two lists. A place that
        // occurred twice would be drawn twice for the same address.
        foreach (var scene in Scenery.All.Concat(Scenery.OfStories).Select(static place => place.Name).Concat(["Overpass", "ParkSnow"]))
            output.Add($"{Common}13_CampaignImage/Card_{scene}", "png", Shapes.Picture(480, 270, canvas => Scene(canvas, scene, 480)));
    }

    /// <summary>Loading pictures: a place and two students that are at home there.</summary>
    public static void Loading(Output output, int number)
    {
        // `number` counts from 1 to 5, and anything else throws for the index. 4 gives
        // HarbourNight with Ren at the left and Juno at the right.
        var (scene, left, right) = new[] { ("Cafe", "Mirae", "Oriel"), ("ParkDusk", "Tomo", "Wen"), ("ClassroomDusk", "Isolde", "Pell"),
            ("HarbourNight", "Ren", "Juno"), ("Street", "Kaya", "Saffi") }[number - 1];
        output.Add($"{Common}12_Loading/LoadingImage_{number:D2}", "png", Shapes.Picture(Scenery.Width, Scenery.Height, canvas =>
        {
            Scenery.Draw(canvas, scene);
            // Half of the width passed is where the figure stands: 2580 puts her at 1290 and 1500
            // puts the other at 750. The left one is drawn second and so overlaps the right one.
            Place(canvas, Who(right), Mood.All[1], 2580, 1080, 256, 300, 1.36f);
            Place(canvas, Who(left), Mood.All[6], 1500, 1080, 256, 280, 1.42f);
            using var shade = Shapes.Path("M0 860 L1920 860 L1920 1080 L0 1080Z");
            // Darkens the lower edge, from nothing at 860 to 0.7 at the bottom, over the place and
            // both figures, so it has to come after them.
            canvas.Fill(shade, Shapes.Gradient(new(0, 860), new(0, 1080), Palette.Ink.WithAlpha(0), Palette.Ink.Alpha(0.7)));
        }));
    }

    /// <summary>
    /// Finds a character by its exact Id, enemies included. First throws when there is none, so a
    /// misspelt name stops the build instead of leaving a picture out.
    /// </summary>
    internal static Character Who(string id) => ContentBuilder.Character.All.Value.First(who => who.Id == id);

    /// <summary>
    /// Laid out for 640 by 360. The pages without a title are only 256 high and show the upper part
    /// of the same drawing; the plate, which begins at 282, would lie below their edge.
    /// </summary>
    private static void StoryCover(SKCanvas canvas, string scene, Character who, string title)
    {
        canvas.Save();
        Scene(canvas, scene, 640);
        canvas.Restore();
        // A width of 800 puts the figure's middle at 400 and not at 320, which leaves the left
        // side to the title.
        Place(canvas, who, Mood.All[1], 800, 360, 256, 306, 0.64f);
        if (title.Length == 0)
            return;
        canvas.Fill("M0 282 L330 282 L300 344 L0 344Z", Palette.Navy.Alpha(0.92));
        canvas.Fill("M340 282 L352 282 L322 344 L310 344Z", Palette.Sun);
        // Starting at 24 with at most 270 of width, the text ends at 294, before the slanted edge
        // of the plate, which runs from 330 to 300.
        canvas.Write(title, 24, 326, 36, Palette.White, width: 270);
    }

    /// <summary>
    /// Draws a place to a given width; the height follows from the same scale. The scale stays on
    /// the canvas, so it either comes last or stands between Save and Restore.
    /// </summary>
    internal static void Scene(SKCanvas canvas, string name, float width)
    {
        canvas.Scale(width / Scenery.Width);
        Scenery.Draw(canvas, name);
    }

    internal static void Thing(SKCanvas canvas, string item, SKColor color, float size)
    {
        canvas.Scale(size / 96);
        // Shrinks the item to 0.92 around its middle: 3.84 + 0.92 * 48 = 48, so the centre stays
        // where it was. The margin keeps outlines inside the picture.
        canvas.Translate(48 * 0.08f, 48 * 0.08f);
        canvas.Scale(0.92f);
        Recipes.All.Draw(canvas, "item." + item, Icons.Tint(color), 48);
    }

    /// <summary>A school's shield.</summary>
    public static void Emblem(SKCanvas canvas, string school, float size)
    {
        var color = Styles.Color("school", school);
        canvas.Scale(size / 96);
        canvas.Shape("M48 5 L84 16 C86 52 76 76 48 91 C20 76 10 52 12 16Z", color, 4.5f, 8);
        canvas.Stroke("M48 12 L78 21 C79 50 70 70 48 83 C26 70 17 50 18 21Z", Palette.White.Alpha(0.45), 2.4f);
        // Fits the sign into the shield at 0.84. Across, 7.68 + 0.84 * 48 = 48 keeps it centred;
        // down, 5.76 + 40.32 = 46.08 sets it a little above the middle, because the shield narrows
        // towards its tip.
        canvas.Translate(48 * 0.16f, 48 * 0.12f);
        canvas.Scale(0.84f);
        Recipes.All.Draw(canvas, "emblem." + school, Icons.Tint(color), 48);
    }

    private static void Skill(SKCanvas canvas, string sign, SKColor color)
    {
        // All measures are for a picture of 160: the plate leaves 4 pixels at each side. The light
        // strip comes over the plate but under the sign.
        Widgets.Plate(canvas, 4, 4, 152, 152, 34, color, 7);
        canvas.Fill("M20 12 L64 12 L28 142 L12 142 L12 24Z", SKColors.White.Alpha(0.13));
        Icons.Glyph(canvas, "glyph." + sign, 32, 28, 96, Palette.White);
    }

    private static void Rank(SKCanvas canvas, int tier, SKColor color)
    {
        canvas.Shape("M30 96 L96 20 L162 96 L150 150 L96 178 L42 150Z", color.Shade(), 7, 0);
        canvas.Shape("M48 98 L96 42 L144 98 L134 140 L96 160 L58 140Z", color, 6, 14);
        if (tier == 0)
            Icons.Glyph(canvas, "glyph.Minus", 66, 74, 60, Palette.White);
        // Lays the stars in a row that arches upwards. Each advances by 26 and is 30 wide, so they
        // overlap by 4, and the last terms keep the row centred on 96. Three stars start at 55, 81
        // and 107 across and 84, 80 and 84 down. With no stars the loop doesn't run, and the minus
        // above stands alone.
        for (var i = 0; i < tier; i++)
            Icons.Glyph(canvas, "glyph.Star", 96 - tier * 13 + i * 26 - 2, 88 - 8 * MathF.Sin((i + 0.5f) / tier * MathF.PI), 30,
                Palette.White);
    }

    /// <summary>The flag of a bracket of places; the better ones have more stars, the best a crown.</summary>
    private static void Pennant(SKCanvas canvas, int stars, SKColor color)
    {
        canvas.Shape("M36 22 L156 22 L156 128 L96 176 L36 128Z", color.Shade(), 7, 0);
        canvas.Shape("M52 38 L140 38 L140 120 L96 156 L52 120Z", color, 6, 14);
        // The bar comes after the cloth so that it covers the cloth's upper edge.
        canvas.Shape("M26 12 L166 12 L166 32 L26 32Z", Palette.Cocoa, 5, 4);
        Icons.Glyph(canvas, stars == 5 ? "glyph.Trophy" : "glyph.Flag", 66, 44, 60, Palette.White);
        // Like the stars of Rank but sagging, since the sine is added here. Five stars start at
        // 50, 68, 86, 104 and 122, and the middle one hangs lowest, at 118.
        for (var i = 0; i < stars; i++)
            Icons.Glyph(canvas, "glyph.Star", 96 - stars * 9 + i * 18 - 1, 108 + 10 * MathF.Sin((i + 0.5f) / stars * MathF.PI), 20,
                Palette.White);
    }

    /// <summary>One banner for all ordinary volumes of the main story: the place of each.</summary>
    private static void Volumes(SKCanvas canvas)
    {
        foreach (var (i, (scene, left, top)) in new[] { ("HarbourLanterns", -60, -205), ("OfficeDawn", 270, -60), ("ParkNight", 490, -100) }.Index())
        {
            // Each part is clipped only at its slanted left edge and runs on to the right end; the
            // next part then covers what is too much. This works only from left to right. The edge
            // of the second part goes from (310, 250) to (370, 0).
            canvas.Save();
            using (var part = Shapes.Path(FormattableString.Invariant($"M{i * 400 - 90} 250 L{i * 400 - 30} 0 L1040 0 L1040 250Z")))
                canvas.ClipPath(part, SKClipOperation.Intersect, true);
            // After the clip, so that it moves the place behind its window and not the window
            // itself.
            canvas.Translate(left, top);
            Scene(canvas, scene, 720);
            canvas.Restore();
            // The first part begins at the picture's edge and needs no divider. The line is drawn
            // after the restore, in pixels, and overshoots at both ends so that its caps stay out
            // of sight.
            if (i > 0)
                canvas.Stroke(FormattableString.Invariant($"M{i * 400 - 92} 258 L{i * 400 - 28} -8"), Palette.Paper, 8);
        }
    }

    /// <summary>Where a race takes place, left of what it is about; `middle` is what must be seen of the place.</summary>
    private static void Race(SKCanvas canvas, string scene, int middle, string sign, SKColor color)
    {
        canvas.Save();
        // Brings `middle`, a position in the place's own units, to x = 265, left of the coloured
        // plane. The factor 0.5 is the scale of a place that is 1920 wide and drawn at 960: for
        // 600 the shift is -35, and 600 * 0.5 - 35 = 265. If the width passed to Scene changes,
        // the factor has to follow.
        canvas.Translate(265 - middle * 0.5f, -40);
        Scene(canvas, scene, 960);
        canvas.Restore();
        canvas.Fill("M590 0 L800 0 L800 450 L470 450Z", color.Alpha(0.88));
        canvas.Fill("M572 0 L584 0 L464 450 L452 450Z", Palette.Sun);
        Icons.Glyph(canvas, "glyph." + sign, 586, 130, 190, Palette.White);
    }

    internal static void Burst(SKCanvas canvas, SKColor color, float width, float height)
    {
        using (var all = Shapes.Path(FormattableString.Invariant($"M0 0 L{width} 0 L{width} {height} L0 {height}Z")))
            canvas.Fill(all,
                Shapes.Gradient(new(0, 0), new(0, height), color.Lit(0.2), color.Shade()));
        canvas.Save();
        canvas.Translate(width / 2, height / 2);
        // The rotation adds up from round to round: 16 times 22.5 degrees is one full turn. The
        // rays are as long as the picture is wide, so at 960 by 540 they reach past the corners.
        for (var i = 0; i < 16; i++)
        {
            canvas.RotateDegrees(22.5f);
            canvas.Fill(FormattableString.Invariant($"M-10 0 L{-width * 0.09f} {width} L{width * 0.09f} {width} L10 0Z"),
                SKColors.White.Alpha(0.13));
        }
        canvas.Restore();
        // A fixed seed scatters the stars the same way in each build. The three draws per star are
        // taken in the order x, y, size, and changing it would move them all.
        var random = new Random(3);
        for (var i = 0; i < 26; i++)
            Icons.Glyph(canvas, "glyph.Star", random.NextSingle() * width, random.NextSingle() * height, 10 + random.NextSingle() * 26,
                SKColors.White.Alpha(0.35));
    }

    private static void Emoticon(SKCanvas canvas, string emotion)
    {
        canvas.Shape("M56 14 L136 14 C164 14 180 32 180 58 L180 104 C180 130 164 148 136 148 L88 148 L48 180 "
            + "L58 148 L56 148 C28 148 12 130 12 104 L12 58 C12 32 28 14 56 14Z", Palette.White, 7, 8);
        switch (emotion)
        {
            case "Heart": Icons.Glyph(canvas, "glyph.Heart", 46, 32, 100, Palette.Coral); break;
            case "Question": canvas.Write("?", 96, 118, 104, Palette.Teal, Align.Center); break;
            case "Shock": canvas.Write("!!", 96, 118, 104, Palette.Coral, Align.Center); break;
            case "Music": Icons.Glyph(canvas, "glyph.Music", 46, 32, 100, Palette.Teal); break;
            case "Dots": canvas.Fill("O 56 84 12 12 O 96 84 12 12 O 136 84 12 12", Palette.Slate); break;
            default:
                // The point of the portrait around which the mark lies; Shine takes the last case.
                // An emotion that the switch doesn't name also arrives here and needs a recipe
                // called `mark.` plus its name in small letters.
                var (x, y) = emotion switch { "Sweat" => (346, 212), "Anger" => (350, 146), _ => (384, 177) };
                // Brings that point to (96, 82), about the middle of the bubble, and enlarges the
                // mark by 1.7 around it. As in Place, the last shift acts first.
                canvas.Translate(96, 82);
                canvas.Scale(1.7f);
                canvas.Translate(-x, -y);
                Recipes.All.Draw(canvas, "mark." + emotion.ToLowerInvariant());
                break;
        }
    }

    /// <summary>Quiet ground for menus: slanted planes, fine dots and one large faint sign.</summary>
    private static void Backdrop(SKCanvas canvas, SKColor color, string sign)
    {
        using (var all = Shapes.Path("M0 0 L1480 0 L1480 832 L0 832Z"))
            canvas.Fill(all,
                Shapes.Gradient(new(0, 0), new(1480, 832), color.Lit(0.72), color.Lit(0.5)));
        canvas.Fill("M0 832 L330 0 L620 0 L290 832Z", SKColors.White.Alpha(0.3));
        canvas.Fill("M900 832 L1230 0 L1290 0 L960 832Z M1010 832 L1340 0 L1480 0 L1480 300 L1270 832Z", SKColors.White.Alpha(0.24));
        // Ten rows of dots rise from the lower right corner, odd ones shifted by 11, half the
        // distance between dots. The radius falls from 5.4 to 0.9; with more than eleven rows it
        // would become negative.
        for (var row = 0; row < 10; row++)
            for (var column = 0; column < 24; column++)
                canvas.Fill(FormattableString.Invariant(
                    $"O {1480 - column * 22 - row % 2 * 11} {832 - row * 19} {5.4f - row * 0.5f} {5.4f - row * 0.5f}"), color.Alpha(0.5));
        // Turns what is drawn from here on around a point near the middle of the sign, so the
        // planes and dots have to be finished before.
        canvas.RotateDegrees(-12, 1200, 420);
        Icons.Glyph(canvas, "glyph." + sign, 900, 130, 560, SKColors.White.Alpha(0.34));
    }
}

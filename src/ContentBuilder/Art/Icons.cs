/*
 * All yields the sprites one by one, each with its address, its size and a callback that paints
 * it. The addresses come partly from the recipes' names and partly from the tables written out in
 * the method. The callbacks share a few painters: Glyph draws a sign in one colour, Medal puts one
 * on a badge, ItemCard paints the card frames and SlantedWord the lettering. Each painter that
 * changes the canvas's transform or clip restores it before it returns.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The sprites that screens name: signs, things, rarity frames, roles, ranges and marks.</summary>
public static class Icons
{
    /// <summary>
    /// Each entry serves as the end of an address, as the key of its colour in the styles and as
    /// the text written on its icon.
    /// </summary>
    private static readonly string[] rarities = ["N", "R", "SR", "SSR"];

    /// <summary>
    /// Maps the weapon type in an address to the gun whose glyph is drawn. Types without a drawing
    /// of their own borrow one: DSMG shows glyph.gun.SMG. A new type needs an entry here, or it
    /// gets no icon.
    /// </summary>
    private static readonly Dictionary<string, string> guns = new()
    {
        ["HG"] = "HG",
        ["SMG"] = "SMG",
        ["AR"] = "AR",
        ["SR"] = "SR",
        ["SG"] = "SG",
        ["MG"] = "MG",
        ["GL"] = "GL",
        ["RL"] = "RL",
        ["MT"] = "MT",
        ["FT"] = "FT",
        ["RG"] = "RG",
        ["DSMG"] = "SMG",
        ["DSG"] = "SG",
        ["Vulcan"] = "MG",
        ["Missile"] = "RL",
        ["Cannon"] = "GL",
        ["Taser"] = "RG",
        ["Vidor"] = "MG",
        ["Relic"] = "RG",
        ["None"] = "HG",
    };

    /// <summary>
    /// As an iterator it does its work only while it is enumerated, and again at each enumeration.
    /// The callbacks capture loop variables, which are new in every turn of a foreach, so a
    /// callback run later still has its own name and colour.
    /// </summary>
    public static IEnumerable<Sprite> All()
    {
        // Guns are left out here because they get wider sprites under other addresses further
        // down. The slice cuts off "glyph.", so glyph.Lock becomes Glyph_Lock.
        foreach (var part in Recipes.All.Names("glyph.").Where(part => !part.StartsWith("glyph.gun.", StringComparison.Ordinal)))
            yield return new Sprite("Glyph_" + part[6..], 96, 96, canvas => Glyph(canvas, part, 0, 0, 96, SKColors.White));
        foreach (var part in Recipes.All.Names("item."))
            yield return new Sprite("Item_" + part[5..], 96, 96, canvas => Recipes.All.Draw(canvas, part, Tint(Palette.Teal), 48));

        // These reuse an item's drawing under an address of their own, with another colour for its
        // tinted parts.
        foreach (var (address, item, color) in Pictures.Things)
            yield return new Sprite(address, 96, 96, canvas => Recipes.All.Draw(canvas, "item." + item, Tint(color), 48));

        foreach (var rarity in rarities)
        {
            var color = Styles.Color("rarity", rarity);
            yield return new Sprite("Card_Item_Bg_" + rarity, 180, 180, canvas => ItemCard(canvas, color, rarity == "SSR"), 30, 46, 30, 30);
            yield return new Sprite("Card_Tag_Bg_" + rarity, 120, 56,
                canvas => canvas.Fill("M18 2 L112 2 C118 2 119 6 118 10 L106 46 C104 52 101 54 96 54 L8 54 C2 54 1 50 2 46 L8 10 C10 4 13 2 18 2Z", color.Shade()), 30, 14, 30, 14);
            // The width grows by 44 a letter, and the text is centred on half of it: SSR gets 3 *
            // 44 + 40 = 172 and is written at 86.
            yield return new Sprite("Icon_" + rarity, rarity.Length * 44 + 40, 72, canvas =>
                canvas.Write(rarity, rarity.Length * 22 + 20, 58, 62, color.Lit(0.12), Align.Center, true, 7, color.Line()));
        }
        // The plain card has the size and the last four numbers of the rarity cards, and only the
        // colours differ.
        yield return new Sprite("Card_Bg", 180, 180, canvas => ItemCard(canvas, Palette.Slate.Mix(Palette.White, 0.4), false), 30, 46, 30,
            30);

        // The glyph is a square of 104 on a sprite of 128 x 72. An x of 12 centres it across, and
        // a y of -16 puts its middle at 36, half the height, so its upper and lower 16 fall
        // outside.
        foreach (var (type, gun) in guns)
            yield return new Sprite("Student_Icon_WeaponType_" + type, 128, 72,
                canvas => Glyph(canvas, "glyph.gun." + gun, 12, -16, 104, SKColors.White));
        foreach (var (role, color) in new[] { ("DamageDealer", Palette.Coral), ("Tanker", Palette.Navy), ("Supporter", Palette.Sun),
            ("Healer", Palette.Leaf), ("Vehicle", Palette.Plum) })
            yield return new Sprite("Common_Icon_" + role, 96, 96, canvas => Medal(canvas, "glyph." + role, color));
        yield return new Sprite("Common_Icon_None", 96, 96, canvas => Medal(canvas, "glyph.Question", Palette.Slate));
        foreach (var (ground, color) in new[] { ("Street", Palette.Slate), ("Outdoor", Palette.Leaf), ("Indoor", Palette.Cocoa) })
            yield return new Sprite("Common_Icon_" + ground, 96, 96, canvas => Medal(canvas, "glyph." + ground, color));
        yield return new Sprite("Common_Icon_AIType01", 96, 96, canvas => Medal(canvas, "glyph.Aim", Palette.Coral));
        yield return new Sprite("Common_Icon_AIType02", 96, 96, canvas => Medal(canvas, "glyph.Shield", Palette.Teal));
        // Several currencies share one item, and only the tint tells them apart: Badge comes in
        // slate, sun and coral, Coin in plum and teal.
        foreach (var (name, item, color) in new[]
        {
            ("Common_Icon_Gold", "Gold", Palette.Sun), ("Common_Icon_Diamond", "Gem", Palette.Sky),
            ("Common_Icon_ActionPoint", "Energy", Palette.Teal),
            ("Common_Icon_Ticket", "Ticket", Palette.Coral), ("Common_Icon_Coin", "Coin", Palette.Plum),
            ("Common_Icon_Exp", "Report", Palette.Teal),
            ("Common_Icon_Medal", "Badge", Palette.Slate), ("Common_Icon_BrightMedal", "Badge", Palette.Sun),
            ("Common_Icon_ChaserMark", "Badge", Palette.Coral), ("Common_Icon_ArenaCoin", "Coin", Palette.Teal),
        })
            yield return new Sprite(name, 96, 96, canvas => Recipes.All.Draw(canvas, "item." + item, Tint(color), 48));

        foreach (var slot in new[] { "Bag", "Hat", "Gloves", "Shoes", "Badge", "Hairpin", "Charm", "Watch", "Necklace", "Exp" })
            yield return new Sprite("Icon_Inven_" + slot, 96, 96, canvas => Glyph(canvas, "glyph." + slot, 0, 0, 96, Palette.Slate));
        yield return new Sprite("Icon_Inven_Unable", 96, 96, canvas => Glyph(canvas, "glyph.Lock", 0, 0, 96, Palette.Slate));
        // The letter ends the address, while the sign names the glyph to draw, so the two can be
        // changed apart.
        foreach (var (growth, sign) in new[] { ("A", "Hammer"), ("B", "Settings"), ("C", "Bolt"), ("Z", "Star") })
            yield return new Sprite("Icon_Inven_WeaponExpGrowth" + growth, 96, 96,
                canvas => Glyph(canvas, "glyph." + sign, 0, 0, 96, Palette.Slate));
        yield return new Sprite("Icon_Check", 96, 96, canvas => Medal(canvas, "glyph.Check", Palette.Teal));
        yield return new Sprite("Icon_Favor", 96, 96,
            canvas => canvas.Shape("M48 84 C14 60 8 46 10 34 C12 16 36 10 48 30 C60 10 84 16 86 34 C88 46 82 60 48 84Z", Palette.Rose, 4.5f,
                8));
        yield return new Sprite("BG_Owned", 64, 64, canvas => Widgets.Box(canvas, 1, 1, 62, 62, 16, Palette.Teal), 20, 20, 20, 20);
        yield return new Sprite("BG_NotOwned", 64, 64, canvas => Widgets.Box(canvas, 1, 1, 62, 62, 16, Palette.Slate), 20, 20, 20, 20);
        foreach (var (buff, sign, color) in new[]
        {
            ("Attack", "Swords", Palette.Coral), ("Defense", "Shield", Palette.Teal), ("Speed", "Fast", Palette.Sun),
            ("Heal", "Heart", Palette.Leaf), ("Weak", "Down", Palette.Plum), ("Stun", "Star", Palette.Slate), ("Aim", "Aim", Palette.Navy),
            ("Taunt", "Eye", Palette.Coral), ("Echo", "Volume", Palette.Plum), ("Linger", "Music", Palette.Plum),
        })
            yield return new Sprite("Buff_" + buff, 64, 64,
                canvas =>
                {
                    // The boxes are nested, white from 2 to 62 and the colour from 6 to 58, which
                    // leaves a white rim of 4. The order matters, as each covers the one before.
                    Widgets.Box(canvas, 2, 2, 60, 60, 16, Palette.White);
                    Widgets.Box(canvas, 6, 6, 52, 52, 13, color);
                    Glyph(canvas, "glyph." + sign, 8, 8, 48, Palette.White);
                });
        yield return new Sprite("Combat_Icon_Cover_Ally", 96, 96, canvas => Medal(canvas, "glyph.Cover", Palette.Teal));
        yield return new Sprite("Combat_Icon_Shelter_Ally", 96, 96, canvas => Medal(canvas, "glyph.Shield", Palette.Teal));
        yield return new Sprite("Common_Navi_Gauge_Icon", 48, 48, canvas => canvas.Shape("M24 4 L44 24 L24 44 L4 24Z", Palette.Sun, 4, 5));
        yield return new Sprite("Common_Navi_Gauge_Icon_Disable", 48, 48,
            canvas => canvas.Shape("M24 4 L44 24 L24 44 L4 24Z", Palette.Slate, 4, 5));

        foreach (var (name, kr, jp, color) in new[]
        {
            ("Front", "전열", "前列", Palette.Coral), ("Middle", "중열", "中列", Palette.Sun), ("Back", "후열", "後列", Palette.Teal),
            ("Main", "메인", "メイン", Palette.Coral), ("Support", "지원", "サポート", Palette.Teal),
        })
        {
            // Word picks the letters' size by their number, the smaller of 42 and 120 / length:
            // two letters get 42, the three of メイン 40 and the four of サポート 30.
            yield return Word("ImgFont_" + name, kr, color);
            yield return Word($"ImgFont_{name}_Jp", jp, color);
        }
        yield return Word("ImageFont_TSS", "TSS", Palette.Plum);

        foreach (var (grade, color, mood) in new[]
        {
            ("D", Palette.Slate, "sad"), ("C", Palette.Slate.Mix(Palette.Teal, 0.4), "flat"), ("B", Palette.Teal, "smile"),
            ("A", Palette.Leaf, "smile"), ("S", Palette.Sun, "open"), ("SS", Palette.Coral, "grin"),
        })
            yield return new Sprite("Ingame_Emo_Adaptresult" + grade, 96, 96, canvas =>
            {
                canvas.Shape("O 48 48 38 38", color.Lit(0.15), 4.5f, 9);
                canvas.Fill("O 34 42 5 7 O 62 42 5 7", Palette.Ink);
                canvas.Save();
                // Moves the portrait's point (256, 371) to (48, 62) on the face, at 0.8 of its
                // size: 48 - 256 * 0.8 + 256 * 0.8 = 48. The shift has to come before the scale,
                // or it would be scaled too.
                canvas.Translate(48 - 256 * 0.8f, 62 - 371 * 0.8f);
                canvas.Scale(0.8f);
                // Mouth and inside get the same ink, so at this size only the tongue stands out.
                Recipes.All.Draw(canvas, "mouth." + mood,
                    name => name switch { "mouth" => Palette.Ink, "inside" => Palette.Ink, "tongue" => Palette.Coral, _ => null });
                canvas.Restore();
            });
    }

    /// <summary>All are of one size: a student's page shows them side by side as large as they are drawn.</summary>
    private static Sprite Word(string name, string text, SKColor color) =>
        new(name, 140, 52, canvas => SlantedWord(canvas, text, 140, 52, Math.Min(42, 120f / text.Length), color, 0.08f));

    /// <summary>
    /// The outline is a share of the letters' size, so it keeps its proportion when they shrink: 42
    /// * 0.08 gives 3.36.
    /// </summary>
    public static void SlantedWord(SKCanvas canvas, string text, float width, float height, float size, SKColor color,
        float outline = 0.12f)
    {
        canvas.Save();
        canvas.Skew(-0.16f, 0);
        // The skew moves each point left by 0.16 of its y, about 0.08 of the height at mid-height.
        // Adding 0.09 of the height to x makes up for it and keeps the word centred.
        canvas.Write(text, width / 2 + height * 0.09f, height / 2 + size * 0.36f, size, color.Lit(0.1), Align.Center, true, size * outline,
            color.Line());
        canvas.Restore();
    }

    /// <summary>
    /// Only the parts called exactly trim and ground take the colour; the others get null.
    /// </summary>
    public static Func<string, SKColor?> Tint(SKColor color) => name => name is "trim" or "ground" ? color : null;

    /// <summary>A sign drawn in one colour, whatever colour its recipe has.</summary>
    public static void Glyph(SKCanvas canvas, string part, float x, float y, float size, SKColor color)
    {
        canvas.Save();
        canvas.Translate(x, y);
        // Glyph recipes are drawn on a field of 24 units, so a size of 96 enlarges them four
        // times. The 12 at the end of the call is half that field, as 48 is for items on 96.
        canvas.Scale(size / 24);
        // The part called white is exempt from the one colour, so that a sign can keep a second
        // tone.
        Recipes.All.Draw(canvas, part, name => name == "white" ? color : null, 12);
        canvas.Restore();
    }

    public static void Medal(SKCanvas canvas, string part, SKColor color)
    {
        canvas.Shape("M48 6 L82 22 C88 25 90 29 90 35 L90 61 C90 67 88 71 82 74 L48 90 L14 74 C8 71 6 67 6 61 L6 35 C6 29 8 25 14 22Z",
            color, 4.5f, 7);
        // 22 + 52 / 2 = 48, so the sign sits in the middle of the badge. It is drawn after the
        // badge, which would otherwise cover it.
        Glyph(canvas, part, 22, 22, 52, Palette.White);
    }

    private static void ItemCard(SKCanvas canvas, SKColor color, bool isBest)
    {
        // The darker box reaches 5 units beyond the coloured one on each side, and this rim is the
        // card's outline.
        Widgets.Box(canvas, 2, 2, 176, 176, 28, color.Line());
        Widgets.Box(canvas, 7, 7, 166, 166, 23, color);
        canvas.Save();
        // The bands below are plain rectangles as wide as the sprite. The clip gives them the
        // round corners of the inner box and keeps them off the rim, until Restore lifts it.
        using (var inside = Shapes.Path("R 7 7 166 166 23"))
            canvas.ClipPath(inside, SKClipOperation.Intersect, true);
        canvas.Fill(Shapes.Path("M0 0 L180 0 L180 140 L0 140Z"),
            Shapes.Gradient(new(0, 0), new(0, 140), color.Lit(isBest ? 0.75 : 0.62), color.Lit(0.3)));
        // Begins at 136 although the gradient goes on to 140, so the two overlap and no seam shows
        // between them.
        canvas.Fill("M0 136 L180 136 L180 180 L0 180Z", color.Shade());
        if (isBest)
            canvas.Fill("M0 136 L180 136 L180 142 L0 142Z", Palette.Sun);
        canvas.Restore();
    }
}

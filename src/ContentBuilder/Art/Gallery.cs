/*
 * Draws contact sheets of characters, moods, interface sprites, effects, figures and scenes, and
 * saves each as a PNG. Write holds the table of sheets with name, size and drawing method, and
 * runs the chosen ones in parallel, each on its own canvas. Flat sheets draw straight into cells
 * through At, while the sheets of solid figures first render images on several threads and then
 * paste them in order on the sheet's one thread. Cell sizes appear both in the table and in the
 * drawing methods, so the two must change together. The lazily built sprite table is shared
 * between sheets.
 */
using System.Numerics;
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>Sheets for people: one look at everything that is drawn.</summary>
public static class Gallery
{
    /// <param name="only">Names of sheets; without any, all are drawn.</param>
    public static void Write(string folder, string[] only)
    {
        Directory.CreateDirectory(folder);
        // The sizes below repeat the grids of the methods: 2400 for closeups is six views of 400,
        // 2394 for stances is nine images of 266, and the 1290 in figures is the gap of 10 plus
        // five rows of 256 for movements. What lies beyond a sheet's size is cut off.
        int everybody = Character.All.Value.Count, students = Character.All.Value.Count(static who => !who.IsEnemy);
        (string Name, int Width, int Height, Action<SKCanvas> Draw)[] sheets =
        [
            ("portraits", 2400, Rows(everybody, 8) * 560 + 40, Portraits),
            ("moods", 24 + Rows(students, 5) * 1180, 1500, Moods),
            ("students", 4160, Rows(students, 8) * 740, Students),
            ("poses", 8 * 390, 3 * 555, PortraitPoses),
            ("stories", StoryPictures.All.Length * 640, 360, Stories),
            ("icons", 1920, 2060, Icons),
            ("widgets", 2400, 1380, Widgets),
            ("backgrounds", 1920, 360 * ((Scenery.Everywhere.Length + 2) / 3), Backgrounds),
            ("effects", 1920, 2160, Effects),
            ("figures", 2000, 1290 + Rows(everybody * 2, 8) * 330, Figures),
            ("closeups", 2400, students * 480, Closeups),
            ("stances", 2394, Rows(students, 3) * 300, Stands),
            ("places", 1920, 1620, Places),
        ];
        // Names must match exactly, including case; one that matches no sheet is passed over
        // without a message. Sheets are drawn at the same time, so whatever they share must bear
        // use from several threads.
        Parallel.ForEach(sheets.Where(sheet => only.Length == 0 || only.Contains(sheet.Name)), sheet =>
            File.WriteAllBytes(Path.Combine(folder, sheet.Name + ".png"), Shapes.Picture(sheet.Width, sheet.Height, sheet.Draw)));
    }

    /// <summary>
    /// Division rounded up: 9 items in rows of 8 give (9 + 7) / 8 = 2, and no items give 0.
    /// </summary>
    private static int Rows(int count, int across) => (count + across - 1) / across;

    /// <summary>
    /// Runs draw at once in a cell with its own origin, clipped to its size. As the call ends
    /// before the loop goes on, the lambdas may capture the loop's counter, and the restore undoes
    /// any scaling they do.
    /// </summary>
    private static void At(SKCanvas canvas, float x, float y, float width, float height, Action draw)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.ClipRect(new SKRect(0, 0, width, height));
        draw();
        canvas.Restore();
    }

    private static void Portraits(SKCanvas canvas)
    {
        canvas.Clear(Palette.Paper);
        // False sorts before true and the sort is stable, so students come first and keep their
        // order, followed by the enemies.
        var all = Character.All.Value.OrderBy(who => who.IsEnemy).ToArray();
        for (var i = 0; i < all.Length; i++)
        {
            float x = 24 + i % 8 * 296, y = 24 + i / 8 * 560;
            At(canvas, x, y, 280, 420, () => Pictures.Card(canvas, all[i], 280, 420));
            canvas.Write(all[i].Id, x + 4, y + 456, 30, Palette.Ink);
            At(canvas, x + 212, y + 428, 64, 64, () => Pictures.Face(canvas, all[i], 64));
        }
    }

    private static void Moods(SKCanvas canvas)
    {
        canvas.Clear(Palette.Paper);
        var students = Character.All.Value.Where(who => !who.IsEnemy).ToArray();
        for (var row = 0; row < students.Length; row++)
            for (var column = 0; column < Mood.All.Length; column++)
            {
                // Five students stand below each other in a block 1180 wide, then the next block
                // begins to the right. Row 7, column 2 lands at x 24 + 1180 + 292 = 1496 and y 40
                // + 580 = 620. Eight moods of 146 take 1168, so a ninth would run into the next
                // block.
                float x = 24 + row / 5 * 1180 + column * 146, y = 40 + row % 5 * 290;
                At(canvas, x, y, 140, 240, () => { canvas.Scale(0.7f); Pictures.Face(canvas, students[row], 200, Mood.All[column]); });
                // The names of the moods head each block once, above its first student.
                if (row % 5 == 0)
                    canvas.Write(Mood.All[column].Name, x + 4, 26, 24, Palette.Slate);
            }
    }

    /// <summary>As large as in the lobby, where one looks at them longest.</summary>
    private static void Students(SKCanvas canvas)
    {
        canvas.Clear(Palette.Sky);
        var all = Character.All.Value.Where(who => !who.IsEnemy).ToArray();
        for (var i = 0; i < all.Length; i++)
            At(canvas, i % 8 * 520, i / 8 * 740, 520, 740, () =>
            {
                canvas.Translate(4, 40);
                // Even places show the first mood, odd ones the last. The class needs its
                // qualifier here, since plain Portraits means this class's own method; the same
                // holds for Icons, Widgets, Effects and Places.
                ContentBuilder.Portraits.Draw(canvas, all[i], Mood.All[i % 2 == 0 ? 0 : ^1]);
            });
    }

    /// <summary>Below each portrait the same student in her further poses.</summary>
    private static void PortraitPoses(SKCanvas canvas)
    {
        canvas.Clear(Palette.Sky);
        var all = Character.All.Value.Where(who => who.Words("poses").Count > 0).ToArray();
        for (var i = 0; i < all.Length; i++)
        {
            // The leading null stands for the usual portrait. The row also picks the mood, so the
            // count of poses plus one must stay within Mood.All, and the sheet itself has room for
            // three rows and eight characters.
            string?[] poses = [null, .. all[i].Words("poses")];
            for (var row = 0; row < poses.Length; row++)
                At(canvas, i * 390, row * 555, 390, 555, () =>
                {
                    // Three quarters of the lobby's 520 by 740 cell gives the 390 by 555 used
                    // here. At clips before this scaling, so its size is in sheet pixels.
                    canvas.Scale(0.75f);
                    canvas.Translate(4, 40);
                    ContentBuilder.Portraits.Draw(canvas, all[i], Mood.All[row], poses[row]);
                });
        }
    }

    private static void Stories(SKCanvas canvas)
    {
        for (var i = 0; i < StoryPictures.All.Length; i++)
            At(canvas, i * 640, 0, 640, 360, () =>
            {
                canvas.Scale(640f / Scenery.Width);
                StoryPictures.All[i].Draw(canvas);
            });
    }

    private static void Icons(SKCanvas canvas)
    {
        canvas.Clear(Palette.Slate.Mix(Palette.Sky, 0.4));
        float x = 24, y = 24, row = 0;
        foreach (var sprite in ContentBuilder.Icons.All())
        {
            // Sprites fill a row until the next would cross the right edge. The right side is
            // worked out before anything is assigned, so the new y still uses the height of the
            // tallest sprite in the old row.
            if (x + sprite.Width + 12 > 1920)
                (x, y, row) = (24, y + row + 12, 0);
            Atlas.Paint(canvas, sprite, x, y);
            x += sprite.Width + 12;
            row = Math.Max(row, sprite.Height);
        }
        x = 24;
        y = y + row + 30;
        foreach (var item in new[] { "Bag", "Hat", "Gloves", "Shoes", "Badge", "Hairpin", "Charm", "Watch", "Necklace", "Report", "Book",
            "Disc", "Stone", "Parts", "Chip", "Tape", "Bear", "Cake" })
        {
            // The rarity follows from the column: 24 / 130 gives 0, 154 / 130 gives 1, and so on,
            // repeating after four. A new line of items starts at N again.
            var rarity = new[] { "N", "R", "SR", "SSR" }[(int)(x / 130) % 4];
            Card(canvas, rarity, item, x, y, 120);
            x += 130;
            // Fourteen items fit, the last at 1714; the step to 1844 then wraps. The remaining
            // four form a second line, and the emblems go below it.
            if (x > 1800)
                (x, y) = (24, y + 134);
        }
        var schools = Enum.GetNames<Tables.School>();
        for (var i = 0; i < schools.Length; i++)
            At(canvas, 24 + i * 134, y + 140, 126, 126, () => Pictures.Emblem(canvas, schools[i], 126));
    }

    /// <summary>
    /// An unknown name throws, so a renamed sprite stops the sheet instead of leaving a hole in it.
    /// </summary>
    private static Sprite Find(string name) => sprites.Value[name];

    /// <summary>
    /// Built at the first lookup and then shared. Lazy lets one thread build while others wait,
    /// which matters because the icon and widget sheets can ask at the same time. A name used by
    /// both a widget and an icon makes ToDictionary throw.
    /// </summary>
    private static readonly Lazy<Dictionary<string, Sprite>> sprites = new(() => ContentBuilder.Widgets.All()
        .Concat(ContentBuilder.Icons.All()).ToDictionary(sprite => sprite.Name));

    private static void Put(SKCanvas canvas, string name, float x, float y, float width, float height) =>
        Atlas.Stretch(canvas, Find(name), new SKRect(x, y, x + width, y + height));

    private static void Sign(SKCanvas canvas, string name, float x, float y, float size, SKColor color) =>
        ContentBuilder.Icons.Glyph(canvas, "glyph." + name, x, y, size, color);

    /// <summary>
    /// Everything inside is laid out on a card of 180 units and scaled to the wanted size, so 120
    /// shrinks frame, item and count alike by two thirds. Without a count no number is written.
    /// </summary>
    private static void Card(SKCanvas canvas, string rarity, string item, float x, float y, float size, string? count = null)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(size / 180);
        Put(canvas, "Card_Item_Bg_" + rarity, 0, 0, 180, 180);
        canvas.Save();
        canvas.Translate(30, 10);
        canvas.Scale(1.25f);
        Recipes.All.Draw(canvas, "item." + item, ContentBuilder.Icons.Tint(Styles.Color("rarity", rarity).Mix(Palette.Teal, 0.35)), 48);
        canvas.Restore();
        if (count != null)
            canvas.Write(count, 164, 166, 34, Palette.White, Align.Right, true, 5, Palette.Ink);
        canvas.Restore();
    }

    private static void Button(SKCanvas canvas, string sprite, string text, float x, float y, float width, SKColor color,
        string? sign = null)
    {
        // Pressed and disabled sprites, told apart by the end of their names, carry their text 5
        // lower, to follow the sunken face of the button.
        var drop = sprite.EndsWith("_Down", StringComparison.Ordinal) || sprite.EndsWith("_Off", StringComparison.Ordinal) ? 5 : 0;
        Put(canvas, sprite, x, y, width, 128);
        if (sign != null)
            Sign(canvas, sign, x + 42, y + 32 + drop, 52, color);
        canvas.Write(text, x + width / 2 + (sign == null ? 0 : 28), y + 74 + drop, 46, color, Align.Center);
    }

    private static void Widgets(SKCanvas canvas)
    {
        canvas.Clear(Palette.Sky.Lit(0.2));
        canvas.Write("usual", 40, 60, 32, Palette.Slate);
        canvas.Write("pressed", 440, 60, 32, Palette.Slate);
        canvas.Write("off", 840, 60, 32, Palette.Slate);
        var row = 0;
        foreach (var (sprite, color) in new[] { ("Sun", Palette.Ink), ("White", Palette.Ink), ("Teal", Palette.White),
            ("Coral", Palette.White), ("Navy", Palette.White) })
        {
            // Each row shows one colour at rest and pressed; the third column repeats the one
            // shared disabled sprite.
            Button(canvas, $"Button_{sprite}", "확인", 30, 84 + row * 144, 370, color);
            Button(canvas, $"Button_{sprite}_Down", "決定", 430, 84 + row * 144, 370, color);
            Button(canvas, "Button_Off", "OK", 830, 84 + row * 144, 370, Palette.Slate);
            row++;
        }
        for (var i = 0; i < 3; i++)
        {
            var name = new[] { "White", "Sun", "Navy" }[i];
            Put(canvas, $"Round_{name}", 40 + i * 260, 830, 112, 116);
            Put(canvas, $"Round_{name}_Down", 160 + i * 260, 830, 112, 116);
            // Signs on pressed buttons lie 6 lower than on resting ones, 862 against 856. Only the
            // navy button, the last, needs a white sign.
            Sign(canvas, new[] { "Home", "Auto", "Settings" }[i], 70 + i * 260, 856, 52, i == 2 ? Palette.White : Palette.Navy);
            Sign(canvas, new[] { "Home", "Auto", "Settings" }[i], 190 + i * 260, 862, 52, i == 2 ? Palette.White : Palette.Navy);
        }
        Put(canvas, "Round_Off", 830, 830, 112, 116);
        Sign(canvas, "Lock", 860, 862, 52, Palette.Slate);

        for (var i = 0; i < 4; i++)
        {
            Put(canvas, i == 1 ? "Tab_On" : "Tab_Off", 1260, 84 + i * 118, 380, 112);
            Sign(canvas, new[] { "Cart", "Star", "Gift", "Ticket" }[i], 1300, 112 + i * 118, 48, i == 1 ? Palette.Sun : Palette.Slate);
            canvas.Write(new[] { "상점", "인기", "선물", "모집" }[i], 1370, 152 + i * 118, 42, i == 1 ? Palette.White : Palette.Navy);
        }
        for (var i = 0; i < 3; i++)
        {
            Put(canvas, i == 0 ? "Tab_Top_On" : "Tab_Top_Off", 1700 + i * 220, 84, 210, 100);
            canvas.Write(new[] { "すべて", "武器", "素材" }[i], 1805 + i * 220, 150, 38, i == 0 ? Palette.Navy : Palette.Slate, Align.Center);
        }
        Put(canvas, "Card", 1700, 180, 650, 150);
        Put(canvas, "Switch_On", 1730, 210, 132, 72);
        // The knob is 72 wide on a track of 132, so an offset of 60 sets it flush right for on;
        // the one below starts with its track for off.
        Put(canvas, "Switch_Knob", 1790, 210, 72, 72);
        Put(canvas, "Switch_Off", 1880, 210, 132, 72);
        Put(canvas, "Switch_Knob", 1880, 210, 72, 72);
        var left = 2030;
        foreach (var name in new[] { "Check_On", "Check_Off", "Choice_On", "Choice_Off" })
        {
            Put(canvas, name, left, 210, 72, 72);
            left += 78;
        }
        var bars = new[] { ("Sun", 0.8f), ("Leaf", 0.62f), ("Coral", 0.25f), ("Teal", 1f) };
        for (var i = 0; i < bars.Length; i++)
        {
            Put(canvas, "Bar_Back", 1700, 360 + i * 50, 640, 36);
            // The fill is stretched to its share of the full 640 over the back: 0.8 gives 512. A
            // changed stretch of the sprite's ends would show here at several widths.
            Put(canvas, "Bar_" + bars[i].Item1, 1700, 360 + i * 50, 640 * bars[i].Item2, 36);
        }
        // The knob's centre, at about (2336, 528), sits at the end of the last bar, which is full.
        Put(canvas, "Slider_Knob", 2300, 492, 72, 72);
        left = 1260;
        foreach (var (name, text) in new[] { ("Coral", "NEW"), ("Navy", "Lv.35"), ("Sun", "HOT"), ("Teal", "x2") })
        {
            Put(canvas, "Badge_" + name, left, 590, 150, 52);
            canvas.Write(text, left + 74, 626, 30, name == "Sun" ? Palette.Ink : Palette.White, Align.Center);
            left += 166;
        }
        // left still holds the position after the four badges, 1260 + 4 * 166 = 1924, so the red
        // dots continue their row.
        Put(canvas, "Common_Icon_Reddot", left, 592, 48, 48);
        canvas.Write("3", left + 24, 626, 28, Palette.White, Align.Center);
        Put(canvas, "Common_Icon_Reddot2", left + 60, 592, 48, 48);
        left = 1260;
        foreach (var card in new[] { "Card", "Card_Raised", "Card_Dark", "Card_Line", "Card_Glass", "Card_Slant" })
        {
            Put(canvas, card, left, 670, 170, 130);
            left += 184;
        }
        Put(canvas, "Input", 1260, 830, 520, 88);
        canvas.Write("이름을 입력하세요", 1290, 888, 38, Palette.Slate, isBold: false);
        Put(canvas, "Input_Focus", 1800, 830, 540, 88);
        canvas.Write("Ren|", 1830, 888, 38, Palette.Ink, isBold: false);
        left = 40;
        // The position doubles as the count, from x40 to x1020, which shows numbers of two to four
        // digits on the cards.
        foreach (var (rarity, item) in new[] { ("N", "Report"), ("R", "Disc"), ("SR", "Parts"), ("SSR", "Stone"), ("SR", "Gold"),
            ("R", "Gem") }) { Card(canvas, rarity, item, left, 970, 180, "x" + left); left += 196; }
        // Drawn after the cards so that it lies over the first one, with 28 to spare on each side.
        Put(canvas, "Select", 12, 942, 236, 236);
        Put(canvas, "Top_Bar", 0, 1190, 900, 128);
        Sign(canvas, "Back", 30, 1222, 60, Palette.Navy);
        canvas.Write("학생 목록", 120, 1272, 62, Palette.Ink);
        Put(canvas, "Tooltip", 960, 1180, 420, 130);
        canvas.Write("방어력이 20% 오른다.", 1000, 1250, 32, Palette.Ink, isBold: false);
        Put(canvas, "Tooltip_Arrow", 1140, 1292, 48, 30);
        Put(canvas, "Bubble", 1430, 1170, 460, 150);
        canvas.Write("今日もいい天気！", 1470, 1250, 40, Palette.Ink);
        Put(canvas, "Ribbon", 1930, 1190, 430, 88);
        canvas.Write("승리!", 2145, 1246, 46, Palette.White, Align.Center);
        for (var i = 0; i < 5; i++)
            Put(canvas, i < 3 ? "Star_On" : "Star_Off", 1980 + i * 70, 1284, 72, 72);
        Put(canvas, "Stamp", 2170, 950, 200, 200);
        left = 1260;
        foreach (var (size, text) in new[] { (68f, "제목 Title"), (54f, "見出し"), (40f, "본문 Body"), (30f, "注釈 caption") })
        {
            canvas.Write(text, left, 1060, size, Palette.Ink, isBold: size > 50);
            // Each sample starts where the measured width of the one before ends, plus 30; the
            // width is cut to a whole number.
            left += (int)Lettering.Measure(text, size) + 30;
        }
        Put(canvas, "Toast", 1260, 1090, 860, 70);
        canvas.Write("저장했습니다.", 1690, 1140, 38, Palette.White, Align.Center, false);
    }

    private static void Backgrounds(SKCanvas canvas)
    {
        var all = Scenery.Everywhere;
        for (var i = 0; i < all.Length; i++)
            At(canvas, i % 3 * 640, i / 3 * 360, 640, 360, () =>
            {
                // A third of full size fits a picture of 1920 by 1080 into the cell.
                canvas.Scale(1 / 3f);
                all[i].Draw(canvas);
            });
    }

    private static void Effects(SKCanvas canvas)
    {
        canvas.Clear(Palette.Navy.Mix(Palette.Slate, 0.35));
        for (var i = 0; i < ContentBuilder.Effects.Sprites.Length; i++)
            At(canvas, 40 + i * 150, 20, 128, 128, () => ContentBuilder.Effects.Sprites[i].Draw(canvas));
        for (var i = 0; i < ContentBuilder.Effects.All.Length; i++)
        {
            var (address, emitters) = ContentBuilder.Effects.All[i];
            float x = i % 2 * 960, y = 170 + i / 2 * 198;
            // Only the last part of the address is written. Without a slash LastIndexOf gives -1,
            // and the added 1 keeps the whole text.
            canvas.Write(address[(address.LastIndexOf('/') + 1)..], x + 20, y + 24, 22, Palette.White);
            // The time shown is taken from the slowest emitter: its delay, half its duration and
            // its longest life. Max throws for an effect without emitters.
            var length = emitters.Max(emitter => emitter.Delay + emitter.Duration * 0.5f + emitter.Life.Y);
            // The widest emitter sets the scale, either by the size of its particles or by how far
            // they fly. Clamped to 1 to 5, this gives 170 down to 34 pixels a unit; a width of 2
            // gives 85.
            var wide = emitters.Max(emitter => MathF.Max(emitter.Size.Y, emitter.Speed.Y * emitter.Life.Y * 1.3f));
            for (var moment = 0; moment < 4; moment++)
            {
                canvas.Save();
                canvas.Translate(x + 130 + moment * 225, y + 116);
                // The clip is about the middle of the frame and 224 wide, just under the step of
                // 225, so neighbouring moments cannot paint into each other.
                canvas.ClipRect(new SKRect(-112, -96, 112, 82));
                // The four moments fall at 0.06, 0.26, 0.46 and 0.66 of the length, leaving out
                // the very start and the fading end.
                ContentBuilder.Effects.Draw(canvas, emitters, length * (0.06f + moment * 0.2f), 170 / Math.Clamp(wide, 1, 5),
                    ContentBuilder.Effects.IsUpward(address));
                canvas.Restore();
            }
        }
    }

    /// <summary>All figures from ahead and behind, each as she stands, then every movement.</summary>
    private static void Figures(SKCanvas canvas)
    {
        canvas.Clear(Palette.Sky);
        // ToArray builds each figure and texture once, before the threads start; left lazy, the
        // query would build them anew at each pass.
        var cast = Character.All.Value.OrderBy(who => who.IsEnemy).Select(who => (Who: who, Figure: new Figure(who)))
            .Select(pair => (pair.Who, pair.Figure, Texture: pair.Figure.Picture())).ToArray();
        // Movements longer than 0.5 are shown at two moments, shorter ones at 0.25 alone.
        var moves = Poses.All.SelectMany(move => (move.Length > 0.5f ? new[] { 0.1f, 0.45f } : [0.25f])
            .Select(time => (Move: move, Time: time))).ToArray();
        // Two images for each character come first, then the movements; the loops below rely on
        // this split.
        var images = new SKImage[cast.Length * 2 + moves.Length];
        Parallel.For(0, images.Length, i =>
        {
            var isMove = i >= cast.Length * 2;
            var move = isMove ? moves[i - cast.Length * 2] : default;
            // The movement's index, not the image's, picks the character, so both moments of a
            // long movement show the same one. For the standing images, i / 2 gives the character
            // and i % 2 the side.
            var (who, figure, texture) = cast[isMove ? Array.IndexOf(Poses.All, move.Move) % cast.Length : i / 2];
            var render = isMove ? new Render(200, 230, new(0, 1, 5), new(0, 0.70f, 0), 19)
                : new Render(250, 330, new(0, 0.95f, 5), new(0, 0.72f, 0), 18);
            var reach = Weapons.Reach(who.Word("weapon", "none"));
            render.Draw(figure.Solid, texture, Matrix4x4.CreateRotationY(isMove ? 0.7f : i % 2 == 0 ? 0.3f : 2.7f),
                Poses.Skin(isMove ? move.Move.At(move.Time) : (Stances.Of(who) ?? Poses.All[0]).At(0), reach));
            // Each pass writes its own slot, so no lock is needed and the order on the sheet does
            // not depend on which thread ends first.
            images[i] = render.Finish();
        });
        var below = Rows(cast.Length * 2, 8) * 330 + 10;
        for (var i = 0; i < images.Length; i++)
        {
            // Negative for the standing images, which lie eight in a row; from 0 on it counts the
            // movements, ten in a row below them.
            var step = i - cast.Length * 2;
            float x = step < 0 ? i % 8 * 250 : step % 10 * 200, y = step < 0 ? i / 8 * 330 : below + step / 10 * 256;
            canvas.DrawImage(images[i], x, y, SKSamplingOptions.Default);
            if (step >= 0)
                canvas.Write(moves[step].Move.Name, x + 10, y + 246, 18, Palette.Ink);
            images[i].Dispose();
        }
    }

    /// <summary>Each student as she waits, and twice as she cheers.</summary>
    private static void Stands(SKCanvas canvas)
    {
        const int moments = 3;
        var cast = Character.All.Value.Where(static who => !who.IsEnemy).ToArray();
        var images = new SKImage[cast.Length * moments];
        // The loop runs over students rather than images, so the three moments share one figure
        // and one texture.
        Parallel.For(0, cast.Length, i =>
        {
            var (who, figure) = (cast[i], new Figure(cast[i]));
            var texture = figure.Picture();
            for (var moment = 0; moment < moments; moment++)
            {
                // Moment 0 is the stance at time 0; moments 1 and 2 are the cheer at 0.25 and 0.5.
                // Who has none of her own gets the common movement, and VictoryEnd must exist in
                // Poses.All for that.
                var movement = moment == 0 ? Stances.Of(who) ?? Poses.All[0]
                    : Cheers.Of(who) ?? Array.Find(Poses.All, static each => each.Name == "VictoryEnd")!;
                var render = new Render(266, 300, new(0.3f, 0.95f, 5), new(0, 0.7f, 0), 17);
                render.Draw(figure.Solid, texture, Matrix4x4.Identity,
                    Poses.Skin(movement.At(moment * 0.25f), Weapons.Reach(who.Word("weapon", "none"))));
                images[i * moments + moment] = render.Finish();
            }
        });
        canvas.Clear(Palette.Sky);
        for (var i = 0; i < images.Length; i++)
        {
            // Nine images in a row make three students with three moments each.
            canvas.DrawImage(images[i], i % 9 * 266, i / 9 * 300, SKSamplingOptions.Default);
            images[i].Dispose();
        }
    }

    /// <summary>Each student large: a change of hair or cloth needs a look from behind, from the side, and at a run.</summary>
    private static void Closeups(SKCanvas canvas)
    {
        canvas.Clear(Palette.Sky);
        var run = Array.Find(Poses.All, static move => move.Name == "MoveIng")!;
        var aim = Array.Find(Poses.All, static move => move.Name == "AttackDelay")!;
        (Movement? Move, float Time, float Turn)[] views =
            [(null, 0, 0.3f), (null, 0, 1.5f), (null, 0, 2.9f), (run, 0.1f, 1.5f), (run, 0.35f, 0.7f), (aim, 0, 1.3f)];
        var cast = Character.All.Value.Where(static who => !who.IsEnemy).ToArray();
        var images = new SKImage[cast.Length * views.Length];
        Parallel.For(0, cast.Length, i =>
        {
            var (who, figure) = (cast[i], new Figure(cast[i]));
            var texture = figure.Picture();
            for (var n = 0; n < views.Length; n++)
            {
                // A null movement means the student's own stance, or the first movement if she has
                // none.
                var (move, time, turn) = views[n];
                var render = new Render(400, 480, new(0, 1.3f, 5), new(0, 0.72f, 0), 18);
                render.Draw(figure.Solid, texture, Matrix4x4.CreateRotationY(turn),
                    Poses.Skin((move ?? Stances.Of(who) ?? Poses.All[0]).At(time), Weapons.Reach(who.Word("weapon", "none"))));
                images[i * views.Length + n] = render.Finish();
            }
        });
        for (var i = 0; i < images.Length; i++)
        {
            // One student fills one row, because the number of views is also the number of
            // columns. A further view needs a wider sheet in the table.
            canvas.DrawImage(images[i], i % views.Length * 400, i / views.Length * 480, SKSamplingOptions.Default);
            images[i].Dispose();
        }
    }

    /// <summary>
    /// Renders six scenes and lays them out two by two. The cast entries give character, movement,
    /// time, position and turn in degrees; the covers give name, x, z and turn, as they stand at
    /// height 0.
    /// </summary>
    private static void Places(SKCanvas canvas)
    {
        (string, string, float, Vector3, float)[] squad =
        [
            ("Ren", "Kneel_AttackDelay", 0, new(-1.6f, 0, 1.6f), 0), ("Tomo", "MoveIng", 0.1f, new(0.4f, 0, 0), 8),
            ("Isolde", "AttackDelay", 0, new(2.2f, 0, 0.6f), -4), ("Kaya", "Kneel_Idle", 0, new(1.3f, 0, 2.9f), 0),
            ("Ragbag", "MoveIng", 0.3f, new(-0.6f, 0, 8.5f), 180), ("Visor", "AttackDelay", 0, new(1.6f, 0, 9.5f), 185),
            ("Pailer", "AttackDelay", 0, new(-2.6f, 0, 10.2f), 170),
        ];
        (string, float, float, float)[] covers = [("Cover_Barrier", -1.6f, 2.2f, 0), ("Cover_Crates", 1.4f, 3.6f, 0),
            ("Cover_Car", -2.2f, 9.4f, 20), ("Cover_Sandbags", 1.7f, 8.7f, 0), ("Cover_Planter", 3.4f, 6, 90)];
        Vector3 eye = new(-5.2f, 5.2f, -6.2f), target = new(0.2f, 0.3f, 4.5f);
        // Gives the position of a hex on the campaign map, with the height at which a figure
        // stands there.
        Vector3 On(int row, int column) => new(ContentBuilder.Places.HexX(row, column), 0.27f, ContentBuilder.Places.HexZ(row));
        var images = new SKImage[6];
        // Each scene has a fixed slot, so the layout does not depend on which finishes first. The
        // last has no ground and shows the props themselves: the container and the boat are sorted
        // first and stand 4 apart, in the room of four ordinary places. The others go on from
        // place 4, eight to a row and 2.3 apart, so i = 2 stands at x 1.2 and i = 6 begins the
        // next row at x -8, z 3.
        Parallel.Invoke(
            () => images[0] = Stage("Stage_Street", eye, target, 34, squad, covers),
            () => images[1] = Stage("Stage_Harbour", eye, target, 34, squad, covers),
            () => images[2] = Stage("Stage_Park", eye, target, 34, squad, covers),
            () => images[3] = Stage("Map_Campaign", new(0, 13, -12), new(0, 0, -0.6f), 34,
                [("Ren", "Idle", 0, On(3, 0), 150), ("Lanternking", "Idle", 0, On(3, 8), 210), ("Telly", "Idle", 0, On(2, 6), 180)], []),
                () => images[4] = Stage("Lobby_Cafe", new(-7.5f, 6.8f, -9.5f), new(0.4f, 0.8f, 0.4f), 32,
                [("Mirae", "Cafe_Sit", 0, new(-1.35f, 0, -0.5f), 85), ("Saffi", "Cafe_Sit", 0.3f, new(0.5f, 0, -0.5f), 270),
                    ("Wen", "Cafe_Sit", 0, new(3.35f, 0.05f, -0.3f), 270), ("Oriel", "Cafe_Reaction", 0.3f, new(-2.5f, 0, -2.2f), 210),
                    ("Pell", "Cafe_Walk", 0.2f, new(1.2f, 0, -2.4f), 240), ("Tomo", "VictoryEnd", 0.4f, new(-0.8f, 0, 2.1f), 200)], []),
                    () => images[5] = Stage("", new(0, 13.5f, -14), new(0, 0, -0.2f), 36, [],
                [.. ContentBuilder.Places.Props.OrderBy(prop => prop.Name is "Prop_Container" or "Prop_Boat" ? 0 : 1)
                    .Select((prop, i) => (prop.Name, i < 2 ? -6 + i * 4f : -8 + (i + 2) % 8 * 2.3f, 5.4f - (i + 2) / 8 * 2.4f, 205f))]));
        canvas.Clear(Palette.Sky.Lit(0.35));
        for (var i = 0; i < images.Length; i++)
            canvas.DrawImage(images[i], i % 2 * 960, i / 2 * 540, SKSamplingOptions.Default);
    }

    /// <summary>
    /// Builds ground, shadows and props into one solid and draws it, then draws each figure with
    /// its own texture into the same render. Names are looked up with First, so a misspelt ground,
    /// prop, character or movement throws. An empty ground name leaves the ground out.
    /// </summary>
    private static SKImage Stage(string ground, Vector3 eye, Vector3 target, float degrees,
        (string Id, string Move, float Time, Vector3 At, float Turn)[] cast, (string Name, float X, float Z, float Turn)[] props)
    {
        var colors = new List<SKColor>();
        var render = new Render(960, 540, eye, target, degrees);
        var solid = ContentBuilder.Places.Build(mason =>
        {
            if (ground.Length > 0)
                ContentBuilder.Places.Grounds.First(each => each.Name == ground).Build(mason);
            // Each shadow takes its figure's height as well, so that it lies on a raised floor and
            // not beneath it.
            foreach (var member in cast)
                ContentBuilder.Places.Props.First(prop => prop.Name == "Shadow").Build(mason.At(member.At.X, member.At.Y, member.At.Z));
            foreach (var (name, x, z, turn) in props) ContentBuilder.Places.Props.First(prop => prop.Name == name)
                .Build(mason.At(x, 0, z, turn));
        }, colors);
        render.Draw(solid, Render.Texture(solid.PaintSwatches), Matrix4x4.Identity, null, 0.0024f);
        foreach (var (id, move, time, at, turn) in cast)
        {
            var who = Character.All.Value.First(who => who.Id == id);
            var figure = new Figure(who);
            // The turn must come before the move: the figure then turns about its own origin,
            // whereas the other order would swing it around the middle of the scene.
            render.Draw(figure.Solid, figure.Picture(),
                Matrix4x4.CreateRotationY(turn * MathF.PI / 180) * Matrix4x4.CreateTranslation(at),
                Poses.Skin(Poses.All.First(each => each.Name == move).At(time), Weapons.Reach(who.Word("weapon", "none"))));
        }
        return render.Finish();
    }
}

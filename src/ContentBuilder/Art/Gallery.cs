using SkiaSharp;

namespace Zorv.ContentBuilder;

/// Sheets for people: one look at everything that is drawn.
public static class Gallery
{
    public static void Write(string folder)
    {
        Directory.CreateDirectory(folder);
        (string Name, int Width, int Height, Action<SKCanvas> Draw)[] sheets =
        [
            ("portraits", 2400, 2640, Portraits),
            ("icons", 1920, 2500, Icons),
            ("widgets", 2400, 1380, Widgets),
            ("story", 1920, 1080, Story),
            ("places", 1920, 1440, Places),
            ("title", 1920, 1080, Title),
            ("popup", 1920, 1080, Popup),
        ];
        Parallel.ForEach(sheets, sheet => File.WriteAllBytes(Path.Combine(folder, sheet.Name + ".png"), Shapes.Picture(sheet.Width, sheet.Height, sheet.Draw)));
        // Readable in the smallest window too.
        foreach (var (name, draw) in new (string, Action<SKCanvas>)[] { ("title", Title), ("popup", Popup) })
            File.WriteAllBytes(Path.Combine(folder, name + "-720.png"), Shapes.Picture(1920, 1080, draw, 2 / 3f));
    }

    static void At(SKCanvas canvas, float x, float y, float width, float height, Action draw)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.ClipRect(new SKRect(0, 0, width, height));
        draw();
        canvas.Restore();
    }

    static void Portraits(SKCanvas canvas)
    {
        canvas.Clear(Palette.Paper);
        var all = Character.All.Value.OrderBy(who => who.IsEnemy).ToArray();
        for (var i = 0; i < all.Length; i++)
        {
            float x = 24 + i % 8 * 296, y = 24 + i / 8 * 560;
            At(canvas, x, y, 280, 420, () => Pictures.Card(canvas, all[i], 280, 420));
            canvas.Write(all[i].Id, x + 4, y + 456, 30, Palette.Ink);
            At(canvas, x + 212, y + 428, 64, 64, () => Pictures.Face(canvas, all[i], 64));
        }
        var students = all.Where(who => !who.IsEnemy).ToArray();
        for (var row = 0; row < students.Length; row++)
            for (var column = 0; column < Mood.All.Length; column++)
            {
                float x = 24 + row / 5 * 1180 + column * 166, y = 1160 + row % 5 * 290;
                At(canvas, x, y, 158, 240, () => { canvas.Scale(0.79f); Pictures.Face(canvas, students[row], 200, Mood.All[column]); });
                if (row % 5 == 0) canvas.Write(Mood.All[column].Name, x + 4, 1146, 24, Palette.Slate);
            }
    }

    static void Icons(SKCanvas canvas)
    {
        canvas.Clear(Palette.Slate.Mix(Palette.Sky, 0.4));
        float x = 24, y = 24, row = 0;
        foreach (var sprite in ContentBuilder.Icons.All())
        {
            if (x + sprite.Width + 12 > 1920) (x, y, row) = (24, y + row + 12, 0);
            Atlas.Paint(canvas, sprite, x, y);
            x += sprite.Width + 12;
            row = Math.Max(row, sprite.Height);
        }
        (x, y) = (24, y + row + 30);
        foreach (var item in new[] { "Bag", "Hat", "Gloves", "Shoes", "Badge", "Hairpin", "Charm", "Watch", "Necklace", "Report", "Book", "Disc", "Stone", "Parts", "Chip", "Tape", "Bear", "Cake" })
        {
            var rarity = new[] { "N", "R", "SR", "SSR" }[(int)(x / 130) % 4];
            Card(canvas, rarity, item, x, y, 120);
            x += 130;
            if (x > 1800) (x, y) = (24, y + 134);
        }
        for (var school = 0; school <= 12; school++) At(canvas, 24 + school * 140, y + 140, 130, 130, () => Pictures.Emblem(canvas, school, 130));
    }

    static Sprite Find(string name) => sprites.Value[name];

    static readonly Lazy<Dictionary<string, Sprite>> sprites = new(() => ContentBuilder.Widgets.All().Concat(ContentBuilder.Icons.All()).ToDictionary(sprite => sprite.Name));

    static void Put(SKCanvas canvas, string name, float x, float y, float width, float height) => Atlas.Stretch(canvas, Find(name), new SKRect(x, y, x + width, y + height));

    static void Sign(SKCanvas canvas, string name, float x, float y, float size, SKColor color) => ContentBuilder.Icons.Glyph(canvas, "glyph." + name, x, y, size, color);

    static void Card(SKCanvas canvas, string rarity, string item, float x, float y, float size, string? count = null)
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
        if (count != null) canvas.Write(count, 164, 166, 34, Palette.White, Align.Right, true, 5, Palette.Ink);
        canvas.Restore();
    }

    static void Button(SKCanvas canvas, string sprite, string text, float x, float y, float width, SKColor color, string? sign = null)
    {
        var drop = sprite.EndsWith("_Down", StringComparison.Ordinal) || sprite.EndsWith("_Off", StringComparison.Ordinal) ? 5 : 0;
        Put(canvas, sprite, x, y, width, 128);
        if (sign != null) Sign(canvas, sign, x + 42, y + 32 + drop, 52, color);
        canvas.Write(text, x + width / 2 + (sign == null ? 0 : 28), y + 74 + drop, 46, color, Align.Center);
    }

    static void Widgets(SKCanvas canvas)
    {
        canvas.Clear(Palette.Sky.Lit(0.2));
        canvas.Write("usual", 40, 60, 32, Palette.Slate);
        canvas.Write("pressed", 440, 60, 32, Palette.Slate);
        canvas.Write("off", 840, 60, 32, Palette.Slate);
        var row = 0;
        foreach (var (sprite, color) in new[] { ("Sun", Palette.Ink), ("White", Palette.Ink), ("Teal", Palette.White), ("Coral", Palette.White), ("Navy", Palette.White) })
        {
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
        Put(canvas, "Switch_Knob", 1790, 210, 72, 72);
        Put(canvas, "Switch_Off", 1880, 210, 132, 72);
        Put(canvas, "Switch_Knob", 1880, 210, 72, 72);
        var left = 2030;
        foreach (var name in new[] { "Check_On", "Check_Off", "Choice_On", "Choice_Off" }) { Put(canvas, name, left, 210, 72, 72); left += 78; }
        var bars = new[] { ("Sun", 0.8f), ("Leaf", 0.62f), ("Coral", 0.25f), ("Teal", 1f) };
        for (var i = 0; i < bars.Length; i++)
        {
            Put(canvas, "Bar_Back", 1700, 360 + i * 50, 640, 36);
            Put(canvas, "Bar_" + bars[i].Item1, 1700, 360 + i * 50, 640 * bars[i].Item2, 36);
        }
        Put(canvas, "Slider_Knob", 2300, 492, 72, 72);
        left = 1260;
        foreach (var (name, text) in new[] { ("Coral", "NEW"), ("Navy", "Lv.35"), ("Sun", "HOT"), ("Teal", "x2") })
        {
            Put(canvas, "Badge_" + name, left, 590, 150, 52);
            canvas.Write(text, left + 74, 626, 30, name == "Sun" ? Palette.Ink : Palette.White, Align.Center);
            left += 166;
        }
        Put(canvas, "Common_Icon_Reddot", left, 592, 48, 48);
        canvas.Write("3", left + 24, 626, 28, Palette.White, Align.Center);
        Put(canvas, "Common_Icon_Reddot2", left + 60, 592, 48, 48);
        left = 1260;
        foreach (var card in new[] { "Card", "Card_Raised", "Card_Dark", "Card_Line", "Card_Glass", "Card_Slant" }) { Put(canvas, card, left, 670, 170, 130); left += 184; }
        Put(canvas, "Input", 1260, 830, 520, 88);
        canvas.Write("이름을 입력하세요", 1290, 888, 38, Palette.Slate, isBold: false);
        Put(canvas, "Input_Focus", 1800, 830, 540, 88);
        canvas.Write("Ren|", 1830, 888, 38, Palette.Ink, isBold: false);
        left = 40;
        foreach (var (rarity, item) in new[] { ("N", "Report"), ("R", "Disc"), ("SR", "Parts"), ("SSR", "Stone"), ("SR", "Gold"), ("R", "Gem") }) { Card(canvas, rarity, item, left, 970, 180, "x" + left); left += 196; }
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
        for (var i = 0; i < 5; i++) Put(canvas, i < 3 ? "Star_On" : "Star_Off", 1980 + i * 70, 1284, 72, 72);
        Put(canvas, "Stamp", 2170, 950, 200, 200);
        left = 1260;
        foreach (var (size, text) in new[] { (68f, "제목 Title"), (54f, "見出し"), (40f, "본문 Body"), (30f, "注釈 caption") }) { canvas.Write(text, left, 1060, size, Palette.Ink, isBold: size > 50); left += (int)Lettering.Measure(text, size) + 30; }
        Put(canvas, "Toast", 1260, 1090, 860, 70);
        canvas.Write("저장했습니다.", 1690, 1140, 38, Palette.White, Align.Center, false);
    }

    static void Story(SKCanvas canvas)
    {
        Scenery.Draw(canvas, "Classroom");
        canvas.Scale(1920 / 2960f);
        foreach (var (id, mood, x) in new[] { ("Isolde", 0, 480f), ("Tomo", 4, 1560f) })
        {
            canvas.Save();
            canvas.Translate(x, 330);
            canvas.Scale(1.85f);
            ContentBuilder.Portraits.Draw(canvas, Character.All.Value.First(who => who.Id == id), Mood.All[mood]);
            canvas.Restore();
        }
        Put(canvas, "Dialogue", 0, 1190, 2960, 475);
        Put(canvas, "Name_Plate", 300, 1290, 360, 86);
        canvas.Write("이졸데", 476, 1350, 48, Palette.White, Align.Center);
        canvas.Write("종이 울리기 전에 교실로 돌아가자. 차가 식어 버리겠어.", 330, 1466, 52, Palette.White, isBold: false);
        foreach (var (text, y) in new[] { ("같이 가자!", 560f), ("조금만 더 있을래.", 720f) })
        {
            Put(canvas, "Button_White", 1010, y, 940, 128);
            canvas.Write(text, 1480, y + 74, 46, Palette.Ink, Align.Center);
        }
    }

    static void Places(SKCanvas canvas)
    {
        for (var i = 0; i < Scenery.All.Length; i++)
            At(canvas, i % 3 * 640, i / 3 * 360, 640, 360, () => { canvas.Scale(1 / 3f); Scenery.All[i].Draw(canvas); });
    }

    static void Title(SKCanvas canvas)
    {
        ContentBuilder.Title.Backdrop(canvas);
        At(canvas, 890, -6, 1000, 430, () => ContentBuilder.Title.Logo(canvas));
        canvas.Write("TOUCH TO START", 960, 1000, 50, Palette.White, Align.Center, true, 7, Palette.Navy);
        canvas.Write("Ver. 1.0.0", 1880, 1052, 24, Palette.White, Align.Right);
    }

    /// A popup over a dimmed menu, in the sizes that the interface has in a 16:9 window.
    static void Popup(SKCanvas canvas)
    {
        canvas.Scale(1920 / 2960f);
        canvas.Save();
        canvas.Scale(2960 / 1920f);
        Scenery.Draw(canvas, "Park");
        canvas.Restore();
        canvas.Save();
        canvas.Translate(1980, 150);
        canvas.Scale(2f);
        ContentBuilder.Portraits.Draw(canvas, Character.All.Value.First(who => who.Id == "Mirae"), Mood.All[0]);
        canvas.Restore();
        Put(canvas, "Top_Bar", 0, 0, 1100, 128);
        Sign(canvas, "Back", 34, 26, 66, Palette.Navy);
        canvas.Write("보상", 130, 84, 68, Palette.Ink);
        canvas.DrawColor(Palette.Ink.Alpha(0.5), SKBlendMode.SrcOver);
        float x = 640, y = 300, width = 1680, height = 1050;
        Put(canvas, "Popup_Frame", x, y, width, height);
        canvas.Write("오늘의 선물", x + 110, y + 92, 60, Palette.White);
        Put(canvas, "Round_White", x + width - 150, y + 18, 100, 104);
        Sign(canvas, "Close", x + width - 126, y + 40, 52, Palette.Navy);
        canvas.Write("바다 축제 첫날을 기념해 선물을 준비했어요.", x + width / 2, y + 240, 44, Palette.Ink, Align.Center, false);
        Put(canvas, "Card", x + 90, y + 300, width - 180, 430);
        var left = x + 150;
        foreach (var (rarity, item, count) in new[] { ("SSR", "Gem", "x300"), ("SR", "Gold", "x50,000"), ("R", "Energy", "x60"), ("SR", "Cake", "x2"), ("N", "Report", "x10") })
        {
            Card(canvas, rarity, item, left, y + 370, 244, count);
            left += 282;
        }
        canvas.Write("남은 시간  3일 12시간", x + width / 2, y + 690, 34, Palette.Slate, Align.Center);
        Button(canvas, "Button_White", "닫기", x + 300, y + 800, 500, Palette.Ink);
        Button(canvas, "Button_Sun", "모두 받기", x + 880, y + 800, 500, Palette.Ink, "Gift");
    }
}

/*
 * Queues the chat stickers as pictures of 250 by 250, one in Korean and one in Japanese for each
 * row of the table. Add draws nothing itself: it puts callbacks into the caller's list, and when
 * one runs, it hands the address, the size and a call of Draw to add.
 */
using SkiaSharp;

namespace Zorv.ContentBuilder;

/// <summary>The stickers of the clubs' chat: a student in some mood, over a word in the reader's language.</summary>
internal static class StickerPictures
{
    private const int Size = 250;

    /// <summary>
    /// Mood is an index into Mood.All. The first row becomes Emoji_01, so a row put in between
    /// shifts the numbers of those after it.
    /// </summary>
    private static readonly (string Student, int Mood, string Kr, string Jp)[] stickers =
    [
        ("Ren", 1, "안녕!", "やあ！"), ("Mirae", 1, "고마워요", "ありがとう"), ("Saffi", 6, "이겼다!", "勝った！"), ("Juno", 3, "아쉬워…", "くやしい…"),
        ("Isolde", 0, "알겠어요", "了解です"), ("Kaya", 4, "정말?!", "本当？！"), ("Tomo", 5, "미안해요", "ごめんね"), ("Wen", 1, "축하해요", "おめでとう"),
        ("Oriel", 2, "한 판 더!", "もう一戦！"), ("Pell", 5, "부끄러워", "照れるよ"), ("Mirae", 6, "맡겨 줘요", "まかせて"), ("Ren", 3, "잘 자요", "おやすみ"),
    ];

    public static void Add(List<Action> drawn, Action<string, int, int, Action<SKCanvas>> add)
    {
        for (var i = 0; i < stickers.Length; i++)
        {
            var (id, (student, mood, korean, japanese)) = (i + 1, stickers[i]);
            foreach (var (language, word) in new[] { ("Kr", korean), ("Jp", japanese) })
                drawn.Add(() => add($"UIs/01_Common/28_ClanEmoji/Emoji_{id:D2}_{language}", Size, Size,
                    canvas => Draw(canvas, Character.All.Value.First(who => who.Id == student), Mood.All[mood], word)));
        }
    }

    private static void Draw(SKCanvas canvas, Character who, Mood mood, string word)
    {
        // A white disc of radius 106 under a clip of 98 leaves a rim of 8; the word comes after
        // Restore, so the clip cannot cut it.
        canvas.Fill("O 125 112 106 106", Palette.White);
        canvas.Save();
        using (var round = Shapes.Path("O 125 112 98 98"))
            canvas.ClipPath(round, SKClipOperation.Intersect, true);
        canvas.Fill("R 0 0 250 250 1", who.Ground);
        Pictures.Place(canvas, who, mood, Size, Size - 20, 256, 284, 0.62f);
        canvas.Restore();
        canvas.Write(word, Size / 2f, 236, 44, Palette.Ink, Align.Center, true, 9, Palette.White, Size - 14);
    }
}

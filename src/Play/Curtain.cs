using System.Globalization;
using System.Numerics;
using Zorv.App;
using Zorv.ContentBuilder;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// What moves in the window while the sample world is being built: a tide of bars under the game's name, how much is done, and something
/// to read. It needs no content, and clears away over the title's picture, or over the battle that was asked for.
/// </summary>
internal sealed class Curtain : Behaviour
{
    private const int Bars = 24;
    private const float Width = 70;

    private static readonly Color Ground = new(0.15f, 0.19f, 0.29f), Deep = new(0.18f, 0.55f, 0.58f), Crest = new(0.95f, 0.72f, 0.29f);

    private readonly List<Plain> bars = [];

    private const float ShareWidth = 1900, SecondsToRead = 6;

    /// <summary>While a player waits for the first start, and in this order.</summary>
    private static readonly (string Kr, string Jp)[] Pages =
    [
        ("처음 한 번만 조금 걸립니다. 다음부터는 금방 시작합니다.", "時間がかかるのは最初の一度だけです。次からはすぐに始まります。"),
        ("벨타이드는 종소리로 하루가 시작되는 바닷가 학원 도시입니다.", "ベルタイドは、鐘の音で一日が始まる海辺の学園都市です。"),
        ("당신은 이곳에 새로 온 선생님입니다. 학생들이 기다리고 있어요.", "あなたはここに来たばかりの先生です。生徒たちが待っています。"),
        ("전투에서는 카드를 누르고, 쓰고 싶은 곳을 누르세요.", "戦闘ではカードを押して、使いたいところを押してください。"),
        ("공격과 장갑의 색이 같으면 더 잘 통합니다.", "弾と装甲の色が同じなら、よく効きます。"),
        ("하루는 새벽 네 시에 새로 시작됩니다.", "一日は朝四時に新しく始まります。"),
    ];

    private const int AboveAll = 500_000;
    private const float FadeSeconds = 0.5f;

    private Panel panel = null!;
    private Label? line, detail;
    private Plain? track, done;
    private double begun = -1;
    private bool isLeaving;
    private string reason = "";

    public static Curtain Open()
    {
        var root = new SceneObject("Curtain", Scenes.Kept) { Layer = InterfaceRenderer.DefaultLayer };
        root.AddComponent<InterfaceRoot>();
        root.AddComponent<Camera>().Background = Ground;
        var node = new SceneObject("Panel", root.Transform) { Layer = root.Layer };
        node.AddComponent<Panel>().Depth = AboveAll;
        return node.AddComponent<Curtain>();
    }

    /// <summary>False on a machine that has none for the player's language.</summary>
    public static bool TakeLetters() => Fonts.IsKnown("Curtain") || Fonts.RegisterSystem("Curtain", IsJapanese ? "ja" : "ko");

    /// <summary>Nothing more comes after this: the player reads it and closes the window.</summary>
    public void ShowFailure(string reason)
    {
        foreach (var bar in bars)
            Destroy(bar.SceneObject);
        bars.Clear();
        if (line == null || detail == null)
            return;
        line.Text = IsJapanese ? "ゲームのファイルを保存できません。空き容量とフォルダーの権限を確認してください。" : "게임 파일을 저장할 수 없습니다. 남은 공간과 폴더 권한을 확인해 주세요.";
        this.reason = detail.Text = reason;
    }

    /// <summary>Only while something has to be built: any other start is over before a line is read.</summary>
    private void ShowShare()
    {
        if (BuildProgress.Share is not double share || reason != "" || line == null || detail == null)
            return;
        if (begun < 0)
        {
            begun = Time.UnscaledNow;
            track = Strip(Deep);
            done = Strip(Crest);
        }
        done!.SetSize(new Vector2(ShareWidth * (float)share, 14));
        line.Text = string.Create(CultureInfo.InvariantCulture, $"{Preparing} {share * 100:0}%");
        var (korean, japanese) = Pages[(int)((Time.UnscaledNow - begun) / SecondsToRead) % Pages.Length];
        detail.Text = IsJapanese ? japanese : korean;
    }

    private Plain Strip(Color color)
    {
        var strip = Add<Plain>();
        strip.Pivot = new Vector2(0, 0.5f);
        strip.Color = color;
        strip.SetSize(new Vector2(ShareWidth, 14));
        strip.Transform.LocalPosition = new Vector3(-ShareWidth / 2, -352, 0);
        return strip;
    }

    private static string Preparing => IsJapanese ? "学園の準備をしています" : "학원을 준비하고 있습니다";

    private static bool IsJapanese => GameMain.GivenLanguage == nameof(Tables.Language.Jp);

    protected override void OnCreate()
    {
        panel = GetComponent<Panel>()!;
        var ground = Add<Plain>();
        ground.Color = Ground;
        ground.SetSize(new Vector2(9000));
        if (TakeLetters())
        {
            Write(Entry.Title.ToUpperInvariant(), 150, 190, isBold: true);
            line = Write(Preparing, 52, -430, isBold: false);
            detail = Write("", 42, -530, isBold: false);
        }
        for (var i = 0; i < Bars; i++)
        {
            var bar = Add<Plain>();
            bar.Pivot = new Vector2(0.5f, 0);
            bar.Transform.LocalPosition = new Vector3((i - (Bars - 1) / 2f) * (Width + 16), -300, 0);
            bars.Add(bar);
        }
        Update();
    }

    private Label Write(string text, float size, float height, bool isBold)
    {
        var label = Add<Label>();
        label.Font = "Curtain";
        label.FontSize = size;
        label.IsBold = isBold;
        label.Color = Color.White;
        label.Text = text;
        label.SetSize(new Vector2(2400, size * 1.4f));
        label.Transform.LocalPosition = new Vector3(0, height, 0);
        return label;
    }

    private T Add<T>() where T : Component, new() =>
        new SceneObject(typeof(T).Name, Transform) { Layer = SceneObject.Layer }.AddComponent<T>();

    protected override void Update()
    {
        // A quick tap may lead on from there before it has cleared away.
        isLeaving |= UIManager.IsAlive && (UIManager.Instance.IsOpened<UIPatchDownload>() || BattleView.IsSeen);
        if (isLeaving && (panel.Alpha -= Time.UnscaledDelta / FadeSeconds) <= 0)
            Destroy(Transform.Parent!.SceneObject);
        ShowShare();
        for (var i = 0; i < bars.Count; i++)
        {
            var tide = (MathF.Sin(Time.UnscaledNow * 2.4f + i * 0.45f) + 1) / 2;
            bars[i].SetSize(new Vector2(Width, 40 + tide * 260));
            bars[i].Color = new Color(Deep.R + (Crest.R - Deep.R) * tide, Deep.G + (Crest.G - Deep.G) * tide,
                Deep.B + (Crest.B - Deep.B) * tide);
        }
    }
}

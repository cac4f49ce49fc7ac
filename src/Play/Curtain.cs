using System.Numerics;
using Zorv.App;
using Zorv.Engine;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>
/// What moves in the window while the sample world is being built: a tide of bars under the game's name. It needs no content,
/// and clears away over the title's picture, or over the battle that was asked for.
/// </summary>
internal sealed class Curtain : Behaviour
{
    private const int Bars = 24;
    private const float Width = 70;

    private static readonly Color Ground = new(0.15f, 0.19f, 0.29f), Deep = new(0.18f, 0.55f, 0.58f), Crest = new(0.95f, 0.72f, 0.29f);

    private readonly List<Plain> bars = [];

    private const int AboveAll = 500_000;
    private const float FadeSeconds = 0.5f;

    private Panel panel = null!;
    private Label? line, detail;

    public static Curtain Open()
    {
        var root = new SceneObject("Curtain", Scenes.Kept) { Layer = InterfaceRenderer.DefaultLayer };
        root.AddComponent<InterfaceRoot>();
        root.AddComponent<Camera>().Background = Ground;
        var node = new SceneObject("Panel", root.Transform) { Layer = root.Layer };
        node.AddComponent<Panel>().Depth = AboveAll;
        return node.AddComponent<Curtain>();
    }

    /// <summary>Nothing more comes after this: the player reads it and closes the window.</summary>
    public void ShowFailure(string reason)
    {
        foreach (var bar in bars)
            Destroy(bar.SceneObject);
        bars.Clear();
        if (line == null || detail == null)
            return;
        line.Text = IsJapanese ? "ゲームのファイルを保存できません。空き容量とフォルダーの権限を確認してください。" : "게임 파일을 저장할 수 없습니다. 남은 공간과 폴더 권한을 확인해 주세요.";
        detail.Text = reason;
    }

    private static bool IsJapanese => GameMain.GivenLanguage == nameof(Tables.Language.Jp);

    protected override void OnCreate()
    {
        panel = GetComponent<Panel>()!;
        var ground = Add<Plain>();
        ground.Color = Ground;
        ground.SetSize(new Vector2(9000));
        if (Fonts.IsKnown("Curtain") || Fonts.RegisterSystem("Curtain", IsJapanese ? "ja" : "ko"))
        {
            Write(Entry.Title.ToUpperInvariant(), 150, 190, isBold: true);
            line = Write(IsJapanese ? "学園の準備をしています" : "학원을 준비하고 있습니다", 52, -430, isBold: false);
            detail = Write("", 38, -530, isBold: false);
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
        if (UIManager.IsAlive && (UIManager.Instance.IsOpened<UIPatchDownload>() || BattleView.IsSeen)
            && (panel.Alpha -= Time.UnscaledDelta / FadeSeconds) <= 0)
            Destroy(Transform.Parent!.SceneObject);
        for (var i = 0; i < bars.Count; i++)
        {
            var tide = (MathF.Sin(Time.UnscaledNow * 2.4f + i * 0.45f) + 1) / 2;
            bars[i].SetSize(new Vector2(Width, 40 + tide * 260));
            bars[i].Color = new Color(Deep.R + (Crest.R - Deep.R) * tide, Deep.G + (Crest.G - Deep.G) * tide,
                Deep.B + (Crest.B - Deep.B) * tide);
        }
    }
}

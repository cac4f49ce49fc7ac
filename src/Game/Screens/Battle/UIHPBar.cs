/*
 * Lends fighters the widgets that float over them and stacks those in one panel by distance. The
 * pooled Load methods take a copy from a LentWidgets pool, bind it to its target and raise
 * NeedSort; the next LateUpdate then gives out new depths and updates the lent bars. UnloadWidget
 * puts a copy back in the pool it came from. Boss bars are not pooled: the one bound object is
 * initialized again for a new boss and switched off when it is given back. Sorting, updating and
 * unloading walk the same Lent lists, so a widget belongs to the screen exactly as long as it is
 * in one.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Everything that floats over fighters. It lends them out, keeps nearer ones above farther ones, and takes them back.</summary>
public sealed class UIHPBar : UIBase
{
    /// <summary>Within the one panel: the farthest widget's, and the way from one to the next.</summary>
    private const int StartDepth = 1000, DepthStep = 20;

    /// <summary>
    /// The widgets for characters, tactic support, emoji and speech are templates: they are
    /// switched off, and fighters get copies. The boss, raid boss and arena bars are shown
    /// themselves.
    /// </summary>
    [Bind] public CharacterHPBar characterHpBar = null!;
    [Bind] public Emoji emoji = null!;
    [Bind] public BossHPBar bossHpBar = null!;
    /// <summary>
    /// May be null. LoadRaidBossHpBar then falls back to the ordinary boss bar, just as
    /// LoadTacticSupportHpBar falls back to a character's bar.
    /// </summary>
    [Bind(Optional = true)] public RaidBossHPBar? raidBossHpBar;
    [Bind(Optional = true)] public TacticSupportSystemHPBar? tssHpBar;
    [Bind] public SpeechBubble speechBubble = null!;
    [Bind(Optional = true)] public BossLevelWidget? bossLevelWidget;
    [Bind(Optional = true)] public ArenaHPBar? arenaHPBar;

    private readonly LentWidgets<CharacterHPBar> characterHpBars = new(20);
    private readonly LentWidgets<TacticSupportSystemHPBar> tssHpBars = new(5);
    private readonly LentWidgets<Emoji> emojis = new(10);
    private readonly LentWidgets<SpeechBubble> speechBubbles = new(8);
    /// <summary>
    /// Reused by each sort, so that two kinds of bars can be ordered together without touching
    /// their own lists.
    /// </summary>
    private readonly List<HPWidgetBase> sorted = [];
    private Panel? panel;

    /// <summary>
    /// Sort lowers it before it works, so a request that comes in during a sort holds for the next
    /// picture.
    /// </summary>
    public bool NeedSort { get; set; }

    public BossLevelWidget? BossLevelWidget => bossLevelWidget;

    public override bool HasBGM => false;

    public override bool IsFloating => true;

    public float Alpha
    {
        get => Panel.Alpha;
        set => Panel.Alpha = value;
    }

    private Panel Panel => panel != null ? panel : panel = GetComponent<Panel>()!;

    protected override LateStage LateStage => LateStage.Followers;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        // Begin does nothing where a fighter has already borrowed through Take, so widgets that
        // are out by now stay valid. For the others it hides the template.
        characterHpBars.Begin(characterHpBar, SceneObject);
        tssHpBars.Begin(tssHpBar, SceneObject);
        emojis.Begin(emoji, SceneObject);
        speechBubbles.Begin(speechBubble, SceneObject);
        // Fighters take theirs before the screen opens for the first time.
        if (bossHpBar.Visual == null)
            bossHpBar.SceneObject.SetActive(false);
        if (raidBossHpBar is { Visual: null })
            raidBossHpBar.SceneObject.SetActive(false);
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        if (arenaHPBar != null)
            arenaHPBar.Initialize();
    }

    public override void OnClosed()
    {
        base.OnClosed();
        UnloadAll();
    }

    // Lending.

    public CharacterHPBar LoadCharacterHpBar(CharacterVisual visual) => Load(characterHpBars.Take(characterHpBar, SceneObject), visual);

    /// <summary>
    /// The substitute is a real CharacterHPBar from the characters' pool, and it finds its way back
    /// there because UnloadWidget goes by the type of the widget and not by the fighter.
    /// </summary>
    public HPWidgetBase LoadTacticSupportHpBar(TSSVisual visual) =>
        tssHpBar != null ? Load(tssHpBars.Take(tssHpBar, SceneObject), visual) : LoadCharacterHpBar(visual);

    private T Load<T>(T bar, CharacterVisual visual) where T : HPWidgetBase
    {
        // The bar is in the Lent list already, so the coming LateUpdate sorts and updates it
        // without further registration.
        bar.Initialize(visual, this);
        NeedSort = true;
        return bar;
    }

    public BossHPBar LoadBossHpBar(CharacterVisual visual)
    {
        // There is one bar: a second boss takes over the same object.
        bossHpBar.Initialize(visual, this);
        ShowWarningUI();
        return bossHpBar;
    }

    public HPWidgetBase LoadRaidBossHpBar(CharacterVisual visual)
    {
        // On this way the warning is asked for whatever the battle is, because the test for a raid
        // comes later.
        if (raidBossHpBar == null)
            return LoadBossHpBar(visual);
        raidBossHpBar.Initialize(visual, this);
        // A player that comes to a raid knows the boss there.
        if (TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle is not RaidBattle)
            ShowWarningUI();
        return raidBossHpBar;
    }

    public Emoji LoadEmoji(CharacterVisual visual)
    {
        var taken = emojis.Take(emoji, SceneObject);
        // The copy is hidden before it gets its new fighter, and this method doesn't switch it on
        // again.
        taken.SceneObject.SetActive(false);
        taken.Initialize(visual, this);
        NeedSort = true;
        return taken;
    }

    public SpeechBubble LoadSpeechBubble(Transform target, Vector3 worldOffset)
    {
        var bubble = speechBubbles.Take(speechBubble, SceneObject);
        bubble.Initialize(target, worldOffset, this);
        NeedSort = true;
        return bubble;
    }

    /// <summary>Some places announce their boss.</summary>
    private static void ShowWarningUI()
    {
        // Needs a running battle, a row for its ground with WarningUI set, and a built warning
        // screen. If one of them is missing, nothing opens and nothing fails. The caller doesn't
        // wait for the screen.
        if (TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle is Battle battle
            && DataManager.Need<GroundData>().TryGetValue(battle.GroundId, out var ground) && ground.WarningUI
            && UIManager.IsBuilt(nameof(UIBossWarning)))
            UIManager.Instance.OpenAsync(nameof(UIBossWarning), null, null);
    }

    // Taking back.

    public void UnloadWidget(HPWidgetBase? widget)
    {
        // Null matches no case and is ignored. The boss bar has no pool to go to, so hiding it is
        // enough.
        switch (widget)
        {
            case CharacterHPBar bar:
                characterHpBars.Return(bar);
                break;
            case TacticSupportSystemHPBar bar:
                tssHpBars.Return(bar);
                break;
            case BossHPBar:
                widget.SceneObject.SetActive(false);
                break;
        }
    }

    public void UnloadWidget(Emoji widget) => emojis.Return(widget);

    public void UnloadWidget(SpeechBubble widget) => speechBubbles.Return(widget);

    public void UnloadAll()
    {
        // A widget may give itself back while it unloads, which shortens the list being walked;
        // ForEach allows for that.
        characterHpBars.ForEach(static bar => bar.Unload());
        tssHpBars.ForEach(static bar => bar.Unload());
        emojis.ForEach(static shown => shown.Unload());
        speechBubbles.ForEach(static shown => shown.Unload());
        bossHpBar.Unload();
        if (raidBossHpBar != null)
            raidBossHpBar.Unload();
    }

    public void PlayTerrainAdaption() => emojis.ForEach(static shown => shown.PlayTerrainAdaption());

    // Each picture.

    protected override void LateUpdate()
    {
        // Depths come first, then the bars' own update. Emoji and speech bubbles get nothing but
        // their depth here.
        Sort();
        characterHpBars.ForEach(static bar => bar.UpdateWidget());
        tssHpBars.ForEach(static bar => bar.UpdateWidget());
    }

    /// <summary>Bars lie below feelings, those below speech, and a boss's bar above all.</summary>
    private void Sort()
    {
        if (!NeedSort)
            return;
        NeedSort = false;
        // One counter runs through all groups, which keeps the groups apart. Three bars with ViewZ
        // 30, 20 and 10 get 1000, 1020 and 1040, and the first emoji then gets 1060.
        var depth = StartDepth;
        sorted.Clear();
        sorted.AddRange(characterHpBars.Lent);
        sorted.AddRange(tssHpBars.Lent);
        sorted.Sort(static (a, b) => b.ViewZ.CompareTo(a.ViewZ));
        foreach (var bar in sorted)
            bar.UpdateDepth(Next());
        // Sorted in place: the order inside Lent means nothing to the pool, since Return looks the
        // widget up.
        emojis.Lent.Sort(static (a, b) => b.ViewZ.CompareTo(a.ViewZ));
        foreach (var shown in emojis.Lent)
            shown.UpdateDepth(Next());
        speechBubbles.Lent.Sort(static (a, b) => b.ViewZ.CompareTo(a.ViewZ));
        foreach (var shown in speechBubbles.Lent)
            shown.UpdateDepth(Next());
        // These take no part in the comparison by distance. A hidden one uses up no step.
        if (arenaHPBar is { ActiveAndEnabled: true })
            arenaHPBar.UpdateDepth(Next());
        if (bossHpBar.ActiveAndEnabled)
            bossHpBar.UpdateDepth(Next());

        // Gives the depth from before the step: the first call returns 1000 and leaves 1020 for
        // the next.
        int Next() => (depth += DepthStep) - DepthStep;
    }

    public override void Sample()
    {
        bossHpBar.Sample();
        for (var i = 0; i < 6; i++)
            characterHpBars.Take(characterHpBar, SceneObject).Sample(i);
    }
}

/// <summary>Copies of one widget that are lent out and come back.</summary>
internal sealed class LentWidgets<T>(int count) where T : Component
{
    private readonly ComponentPool<T> pool = new();
    /// <summary>
    /// Stays false while there is no template, so a later call with one can still begin.
    /// </summary>
    private bool hasBegun;

    public List<T> Lent { get; } = [];

    public void Begin(T? template, SceneObject parent)
    {
        if (hasBegun || template == null)
            return;
        hasBegun = true;
        template.SceneObject.SetActive(false);
        pool.Initialize(template, count, parent);
    }

    public T Take(T template, SceneObject parent)
    {
        // Lets a widget be borrowed before the screen's OnCreate has run.
        Begin(template, parent);
        var taken = pool.GetObject()!;
        Lent.Add(taken);
        return taken;
    }

    /// <summary>Twice is no harm.</summary>
    public void Return(T widget)
    {
        // Remove is false for a widget that isn't out. Without this test a second return would put
        // the same object into the pool twice, and two fighters could then share it.
        if (Lent.Remove(widget))
            pool.AddObject(widget);
    }

    /// <summary>Each may go back meanwhile.</summary>
    public void ForEach(Action<T> action)
    {
        // Backwards, so that removing the current one moves none of those still to come. The inner
        // test covers an action that removes several: with five lent, if the call at index 4
        // removes three, indexes 3 and 2 are skipped and the walk goes on at 1.
        for (var i = Lent.Count - 1; i >= 0; i--)
            if (i < Lent.Count)
                action(Lent[i]);
    }
}

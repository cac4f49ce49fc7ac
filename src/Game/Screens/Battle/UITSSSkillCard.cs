/*
 * Drives two battle buttons, the vehicle's skill card and the support call of a raid. State
 * changes of the vehicle's card arrive as snapshots through Apply and wait in a queue; a routine
 * takes them in order, lets React change the looks and waits for the clip it names. Cooldown and
 * taps go another way: Update and OnClick read the live state of the SkillCard that an InHand
 * snapshot brought. The support button has no queue and follows its events at once. Both send
 * their taps as input to the battle's logic component.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Screens;

/// <summary>The card of the team's vehicle: one tap fires it, it costs nothing and takes no aim.</summary>
public sealed class UITSSSkillCard : Behaviour
{
    private const string AppearAni = "Support_Skill_Appear_New", CreateAni = "Support_Skill_Create_New",
        DisappearAni = "Support_Skill_Disappear_New";

    [Bind] public Picture[] Icons = [];
    [Bind] public ZorvButton Button = null!;
    [Bind] public Sprite CoolTimeSlider = null!;
    [Bind] public SceneObject Enable = null!, Disable = null!;
    [Bind] public Label CoolTimeLabel = null!;
    [Bind(Optional = true)] public Sprite[] BulletTypeIconBg = [], BulletTypeBg = [];

    private readonly Queue<SkillCardEventArgs> snapshotQueue = [];
    private ClipPlayer? anim;

    public SkillCard? SkillCard { get; private set; }

    private static BattleSceneHandler? Scene => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler;

    protected override void OnCreate()
    {
        anim = GetComponent<ClipPlayer>();
        Button.onClick.Add(OnClick);
    }

    protected override void OnEnable() => StartRoutine(CoShowEvents());

    /// <summary>Hidden until its team has one.</summary>
    public void Initialize()
    {
        // Without a card Update and OnClick do nothing until Take brings the next one.
        SkillCard = null;
        shownSeconds = -1;
        snapshotQueue.Clear();
        Disable.SetActive(false);
        Button.SceneObject.SetActive(false);
    }

    public void Apply(SkillCardEventArgs snapshot) => snapshotQueue.Enqueue(snapshot);

    public void ClearSnapshot() => snapshotQueue.Clear();

    private IEnumerator CoShowEvents()
    {
        while (true)
        {
            // React stands first in the condition, so a snapshot takes effect even where no clip
            // can be played. Snapshots without a clip pass within one frame; a clip holds back
            // those behind it until it ends.
            while (snapshotQueue.TryDequeue(out var next))
                if (React(next) is string clip && anim != null && anim.Play(clip))
                    yield return anim.Wait();
            // Gives the frame back; with an empty queue the loop would otherwise spin forever.
            yield return null;
        }
    }

    private string? React(SkillCardEventArgs next)
    {
        switch (next.State)
        {
            case SkillCardState.InHand:
                Take(next.SkillCard);
                return CreateAni;
            case SkillCardState.Used:
                return DisappearAni;
            case SkillCardState.CoolTime:
                Show(isReady: false);
                return null;
            case SkillCardState.CoolTimeComplete:
                Show(isReady: true);
                return AppearAni;
            default:
                return null;
        }
    }

    private void Show(bool isReady)
    {
        Enable.SetActive(isReady);
        Disable.SetActive(!isReady);
    }

    private void Take(SkillCard card)
    {
        SkillCard = card;
        Show(isReady: true);
        Button.SceneObject.SetActive(true);
        CoolTimeSlider.FillAmount = 0;
        var type = card.SkillData.Excel.BulletType;
        foreach (var sprite in BulletTypeIconBg)
            sprite.Color = UIService.GetSkillBGColor(type);
        foreach (var sprite in BulletTypeBg)
            sprite.Color = UIService.GetSkillCostBgColor(type);
        var row = DataManager.Need<CharacterData>().GetCharacterData(card.CharacterId);
        foreach (var icon in Icons)
            UIService.SetSkillCardParcelTexture(icon, row.TextureSkillCardLength > 0 ? row.TextureSkillCard(0) : "");
    }

    private int shownSeconds = -1;

    protected override void Update()
    {
        if (SkillCard is not { State: SkillCardState.CoolTime, CoolTime: > 0 } card)
            return;
        // With 75 of 300 left the fill is 0.75, so it grows as the card recovers. The pattern
        // above has ruled out a CoolTime of zero.
        CoolTimeSlider.FillAmount = 1 - (float)card.RemainCoolTime / card.CoolTime;
        // The remaining time counts frames: 75 at 30 per second is 2.5, shown as 2. Without a
        // battle 30 is assumed.
        var seconds = (int)(card.RemainCoolTime / (Scene?.Battle?.GameTime.FramePerSecond ?? 30));
        if (seconds != shownSeconds)
            CoolTimeLabel.Text = (shownSeconds = seconds).ToString(CultureInfo.InvariantCulture);
    }

    private void OnClick()
    {
        // The card's live state decides, which may be ahead of the looks while snapshots wait for
        // a clip.
        if (SkillCard is { State: SkillCardState.CoolTimeComplete } card)
            Scene?.LogicComponent.Enter(input => input.UseCard(card, Vec3.Zero, Vec3.Zero, new Vec3(1, 1, 1), null, false, false, false));
    }
}

/// <summary>Calls the help that raids offer from outside. A team's own vehicle has a card instead.</summary>
public sealed class UITacticSupportCard : Behaviour
{
    [Bind] public ZorvButton Button = null!;
    [Bind] public SceneObject DisableButton = null!;

    private static ZorvBattleTask? Flow => TaskManager.Instance.GetTask<ZorvBattleTask>();

    protected override void OnCreate() =>
        Button.onClick.Add(static () => Flow?.Handler?.LogicComponent.Enter(static input => input.CallSupport()));

    /// <summary>
    /// Shown only in a raid whose SkillActor has actions and whose left team has no
    /// TacticalSupportSystemSetting; without a battle the pattern fails too, and the card is
    /// hidden.
    /// </summary>
    public void Init() => SceneObject.SetActive(
        Flow?.Battle is
        {
            IsRaid: true, PlayerGroup.SkillActor.ActionTable.Count: > 0,
            Setting.LeftTeam.TacticalSupportSystemSetting: null
        });

    /// <summary>
    /// Used hides the whole card, and no state here shows it again; that is left to Init. States
    /// not named change nothing.
    /// </summary>
    public void ApplyStateChanged(SupportSkillEventArgs e)
    {
        switch (e.State)
        {
            case SkillCardState.Used:
                SceneObject.SetActive(false);
                break;
            case SkillCardState.CoolTimeComplete:
                DisableButton.SetActive(false);
                Button.SceneObject.SetActive(true);
                break;
        }
    }
}

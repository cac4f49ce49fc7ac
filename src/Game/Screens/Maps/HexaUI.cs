/*
 * Draws the signs that float over a unit or start tile of a strategy map, and the menu of the
 * player's teams. Initialize ties the object to its target and kind, hides all signs and then sets
 * up what that kind needs. From then on it moves itself to the target's place on the screen after
 * each frame's updates. Menu clicks look up the team at that moment and pass it to the campaign
 * screen or its flow. A second class plays the short clip for a fight that was skipped, with its
 * rank if it has one.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>The signs over a unit or a start tile of a strategy map, and the small menu of the player's own teams.</summary>
public sealed class HexaUI : Behaviour
{
    public enum UIType
    {
        Start,
        Story,
        Enemy,
        Player,
    }

    /// <summary>Over the head.</summary>
    private static readonly Vector3 unitHeight = new(0, 1.2f, 0);

    [Bind] public SceneObject StartMarkOn = null!, StartMarkOff = null!;
    [Bind] public SceneObject Using = null!, Boss = null!, Rank = null!, Skip = null!, SelectUI = null!;

    /// <summary>The menu of a team that is being placed, of one in play, and of one that the stage lends.</summary>
    [Bind] public SceneObject Mask1 = null!, Mask2 = null!, Mask3 = null!;
    [Bind] public SceneObject[] RankIcon = [];
    [Bind] public Sprite SquadSelectIcon = null!, BossAIType = null!, RankAIType = null!;
    [Bind] public HexaUISkipResult SkipResult = null!;
    [Bind]
    public ZorvButton WithdrawButton = null!, EditButton = null!, PositionChange = null!, SelectButton = null!,
        ChangeUnitButton = null!;
    [Bind] public ZorvButton[] InfoButton = [];

    private UICampaign screen = null!;
    private Behaviour? center;
    private UIType type;

    /// <summary>
    /// Null for a start tile, whose target is no unit visual, and before Initialize.
    /// </summary>
    private HexaUnit? Unit => (center as HexaUnitVisual)?.Data;

    protected override LateStage LateStage => LateStage.Followers;

    public void Initialize(UICampaign ui, Behaviour target, UIType uiType)
    {
        // These three come first, because Unit, SetIsBeforeBattle and Place below all read them.
        screen = ui;
        center = target;
        type = uiType;
        foreach (var part in new[] { StartMarkOn, StartMarkOff, Using, Boss, Rank, Skip, SelectUI, SquadSelectIcon.SceneObject,
            SkipResult.SceneObject })
            part.SetActive(false);
        if (type == UIType.Start)
            SetIsBeforeBattle(true);
        else if (type == UIType.Enemy && Unit is HexaUnit enemy && enemy.TryInitExcel())
            ShowGrade(enemy.CampaignUnitExcel);
        else if (type == UIType.Player)
            WireMenu();
        Place();
    }

    private void ShowGrade(CampaignUnitExcel row)
    {
        var isBoss = row.Grade == HexaUnitGrade.Boss;
        Boss.SetActive(isBoss);
        Rank.SetActive(!isBoss);
        // The icons add up: a grade with the value 1 lights icons 0 and 1.
        for (var i = 0; i < RankIcon.Length; i++)
            RankIcon[i].SetActive(i <= (int)row.Grade);
        // Boss and Rank each have their own movement icon, and only the one in the visible group
        // is set. It is hidden for units without a movement type.
        var kind = isBoss ? BossAIType : RankAIType;
        kind.SceneObject.SetActive(row.AIMoveType != StrategyAIType.None);
        UIService.SetUISprite(kind, row.AIMoveType == StrategyAIType.Guard ? "Common_Icon_AIType01" : "Common_Icon_AIType02");
    }

    private void WireMenu()
    {
        Wire(WithdrawButton, team => screen.Flow.RequestWithdrawEchelon(team));
        Wire(EditButton, team => screen.OpenFormation(team.Location));
        Wire(PositionChange, screen.EchelonPositionChangeMode);
        Wire(SelectButton, screen.SelectSquad);
        Wire(ChangeUnitButton, team =>
        {
            // The chosen team moves to this team's tile. With no team chosen the click does
            // nothing.
            if (screen.CurSquad is HexaUnit mover)
                screen.Flow.RequestMapMove(mover, team.Location);
        });
        foreach (var button in InfoButton)
            Wire(button, team => screen.OpenFormation(team.Location));

        // The menu closes on any click, even one that is then ignored because the flow is playing
        // or the unit is gone. The team is read at the click and not when wired, so the action
        // gets the unit's current data.
        void Wire(ZorvButton button, Action<HexaUnit> act) => button.onClick.Set(() =>
        {
            CloseSelectUI();
            if (Unit is HexaUnit team && !screen.Flow.IsPlaying)
                act(team);
        });
    }

    public void SetIsBeforeBattle(bool isBefore)
    {
        // Only start tiles have these marks. For other kinds both stay off, whatever is passed.
        StartMarkOn.SetActive(type == UIType.Start && isBefore);
        StartMarkOff.SetActive(type == UIType.Start && !isBefore);
    }

    /// <summary>`canSwap`: another team is chosen and could come here.</summary>
    public void OpenSelectUI(SceneObject menu, bool canSwap = false)
    {
        // Shows the one menu that was passed in and hides the others. It is compared by reference,
        // so it must be one of these three.
        foreach (var mask in new[] { Mask1, Mask2, Mask3 })
            mask.SetActive(mask == menu);
        ChangeUnitButton.SceneObject.SetActive(canSwap);
        SelectUI.SetActive(true);
    }

    public void CloseSelectUI() => SelectUI.SetActive(false);

    public void OpenSquadSelect(bool hasActions)
    {
        SquadSelectIcon.SceneObject.SetActive(true);
        UIService.SetUISprite(SquadSelectIcon, hasActions ? "Common_Navi_Gauge_Icon" : "Common_Navi_Gauge_Icon_Disable");
    }

    public void CloseSquadSelect() => SquadSelectIcon.SceneObject.SetActive(false);

    /// <summary>Which enemies the skip passes over.</summary>
    public void RefreshSkipMarkState(bool isTacticSkip) => Skip.SetActive(isTacticSkip && type == UIType.Enemy && Unit is HexaUnit enemy
        && enemy.TryInitExcel() && CampaignService.CanTacticSkipCampaignUnit(enemy.CampaignUnitExcel));

    /// <summary>
    /// Places the sign at once, so it doesn't show at an old position before the first LateUpdate.
    /// </summary>
    protected override void OnEnable() => Place();

    protected override void LateUpdate() => Place();

    private void Place()
    {
        // Called from OnEnable too, which can come before Initialize, so a missing target is
        // normal here. Without a camera the sign stays where it was.
        if (center == null || UIManager.Instance.CurrentCamera is not Camera camera)
            return;
        // A start tile's signs sit on the tile itself, a unit's 1.2 above its origin. The offset
        // is turned into world space by the target's own transform.
        var place = UIService.WorldToUIPoint(center.Transform.ToWorld(type == UIType.Start ? default : unitHeight), camera);
        // Writes the position only when it changed, as this runs every frame for each sign.
        if (place != Transform.Position)
            Transform.Position = place;
    }
}

/// <summary>How a fight ended that was only counted out.</summary>
public sealed class HexaUISkipResult : Behaviour
{
    private const string Folder = "uis/00_images/imagefont/campaign_imgfont_rank";

    [Bind] public Picture rank = null!;
    [Bind] public ClipPlayer ani = null!;

    /// <summary>-1 for a fight that isn't graded.</summary>
    public System.Collections.IEnumerator CoPlayVictory(long tacticRank)
    {
        // Runs as soon as the method is called, since this is no iterator itself. Only the clip
        // waits for the returned routine to be run.
        rank.SceneObject.SetActive(tacticRank is >= 0 and <= 3);
        // The rank picks the last letter of the picture's name: 0 gives "c" and 3 gives "s". The
        // range test keeps the index inside the four letters.
        if (tacticRank is >= 0 and <= 3)
            UIService.LoadTexture(Folder + "cbas"[(int)tacticRank], rank);
        return CoPlay("UIAni_Skip_Victory");
    }

    public System.Collections.IEnumerator CoPlayDefeat()
    {
        // The same object may have shown a victory before, so its rank is hidden.
        rank.SceneObject.SetActive(false);
        return CoPlay("UIAni_Skip_Defeat");
    }

    private System.Collections.IEnumerator CoPlay(string clip)
    {
        SceneObject.SetActive(true);
        ani.Play(clip);
        yield return ani.Wait();
        // The map may have been closed during the wait, and a destroyed object must not be
        // touched.
        if (this != null)
            SceneObject.SetActive(false);
    }
}

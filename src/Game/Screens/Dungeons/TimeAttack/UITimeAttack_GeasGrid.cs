/*
 * Shows the signs of one geas in a row and a tooltip for the one that is touched. The grid hands
 * each icon its info and itself; a touched icon calls back to the grid, which fills the tooltip
 * and raises that icon above it. Closing goes through the grid too, so that the depths are put
 * back. SetGeasIcons must run before the icons can answer a touch.
 */
namespace Zorv.Screens;

/// <summary>What makes a difficulty harder, as a row of signs. A touched one tells what it does.</summary>
public sealed class UITimeAttack_GeasGrid : Behaviour
{
    [Bind] public Panel basePanel = null!;
    [Bind] public Grid geasGrid = null!;
    [Bind] public UITimeAttack_GeasIcon geasIconPref = null!;
    [Bind(Optional = true)] public UITimeAttack_GeasTooltip? tooltip;

    private readonly List<UITimeAttack_GeasIcon> geasIcons = [];

    public void SetGeasIcons(TimeAttackDungeonGeasInfo geas)
    {
        // Icons are added only when there are too few and hidden when there are too many, so the
        // grid can show another geas later.
        while (geasIcons.Count < geas.UIInfos.Count)
            geasIcons.Add(Utility.InstanceWithTemplate(geasIconPref, geasGrid.Transform));
        for (var i = 0; i < geasIcons.Count; i++)
        {
            geasIcons[i].SceneObject.SetActive(i < geas.UIInfos.Count);
            if (i < geas.UIInfos.Count)
                geasIcons[i].SetData(geas.UIInfos[i], this);
        }
        geasGrid.Reposition();
        ResetIconDepth();
    }

    /// <summary>
    /// Puts every icon just above the base panel, which also lowers the one raised by an earlier
    /// touch.
    /// </summary>
    public void ResetIconDepth()
    {
        foreach (var icon in geasIcons)
            icon.iconPanel.Depth = basePanel.Depth + 1;
    }

    /// <summary>
    /// False as well when the grid has no tooltip, which is optional.
    /// </summary>
    public bool IsTooltipActive() => tooltip is { ActiveAndEnabled: true };

    /// <summary>The touched sign stands above the tooltip, so that one sees which it was.</summary>
    public void ShowTooltip(TimeAttackDungeonGeasUIInfo info, UITimeAttack_GeasIcon origin)
    {
        if (tooltip == null)
            return;
        // The order matters: all icons are lowered first, and the touched one is raised last. With
        // the base at 10 and the tooltip at 20, the others stand at 11 and the touched one at 21.
        ResetIconDepth();
        tooltip.SetData(info, origin, this);
        origin.iconPanel.Depth = tooltip.PanelDepth + 1;
    }

    public void CloseTooltip()
    {
        Utility.SetActive(tooltip, false);
        ResetIconDepth();
    }
}

public sealed class UITimeAttack_GeasIcon : Behaviour
{
    [Bind] public ZorvButton button = null!;
    [Bind] public Panel iconPanel = null!;
    [Bind] public Picture iconTexture = null!;

    private TimeAttackDungeonGeasUIInfo? shown;
    private UITimeAttack_GeasGrid? grid;

    protected override void OnCreate() => button.onClick.Add(OnClickShowTooltip);

    public void SetData(TimeAttackDungeonGeasUIInfo info, UITimeAttack_GeasGrid owner)
    {
        shown = info;
        grid = owner;
        UIService.SetUITexture(iconTexture, info.IconPath, "");
    }

    /// <summary>
    /// Before SetData the grid is null and a touch does nothing. SetData sets the info together
    /// with the grid, so the info is present whenever the call goes through.
    /// </summary>
    public void OnClickShowTooltip() => grid?.ShowTooltip(shown!, this);
}

public sealed class UITimeAttack_GeasTooltip : Behaviour
{
    [Bind] public SceneObject arrowTransform = null!;
    [Bind] public Label geasName = null!, geasDesc = null!;
    [Bind] public ZorvButton close = null!;

    private UITimeAttack_GeasGrid? grid;

    /// <summary>
    /// Needs a Panel on the tooltip's own object.
    /// </summary>
    public int PanelDepth => GetComponent<Panel>()!.Depth;

    protected override void OnCreate() => close.onClick.Add(() => grid?.CloseTooltip());

    public void SetData(TimeAttackDungeonGeasUIInfo info, UITimeAttack_GeasIcon origin, UITimeAttack_GeasGrid owner)
    {
        // Kept for the close button, which has to go through the grid to reset the icon depths as
        // well.
        grid = owner;
        SceneObject.SetActive(true);
        var texts = DataManager.Need<LocalizeEtcData>();
        geasName.Text = texts.GetName(info.LocalizeEtcKey);
        geasDesc.Text = texts.GetDescription(info.LocalizeEtcKey);
        var arrow = arrowTransform.Transform;
        // Only X follows the touched icon; the arrow keeps its height and depth.
        arrow.Position = arrow.Position with { X = origin.Transform.Position.X };
    }
}

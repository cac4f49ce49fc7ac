/*
 * Fills the skill tooltip and places it. SetLabelWidth comes before the data, as the popup does
 * it, so the text is laid out at its final width when the base measures the frame. A position
 * given with the data replaces the horizontal place, but only above the thing.
 */
using System.Numerics;

namespace Zorv.Ui;

/// <summary>What a skill does at its level.</summary>
public sealed class UISkillInfoTooltip : UITooltipBase<SkillInfoTooltipInfo>
{
    [Authored] private int defaultLabelWidth = 0;
    [Bind] public Label levelLabel = null!;
    [Bind] public Label skillNameLabel = null!;
    [Bind] public Label typeLabel = null!;
    [Bind] public Label descLabel = null!;
    [Bind] public Label costLabel = null!;
    [Bind] public SceneObject costLabelRoot = null!;
    [Bind(Optional = true)] public SceneObject? maxIcon;

    private Vector2 defaultTooltipPosition;

    /// <summary>
    /// A width below 1 means the authored default; if that is below 1 too, the label keeps its
    /// width.
    /// </summary>
    public void SetLabelWidth(int width)
    {
        var wanted = width < 1 ? defaultLabelWidth : width;
        if (wanted >= 1)
            descLabel.Width = wanted;
    }

    protected override void SetDataInternal(SkillInfoTooltipInfo data)
    {
        if (maxIcon != null)
            maxIcon.SetActive(data.IsMaxLevel);
        if (data.ApplyMaxLevelColor)
            levelLabel.Color = UIService.GetLevelColor(data.IsMaxLevel);
        levelLabel.Text = UIService.GetParcelLevelText(data.Level);
        skillNameLabel.Text = data.SkillName;
        typeLabel.Text = data.SkillType;
        descLabel.Text = data.Description;
        costLabelRoot.SetActive(data.Cost.Length > 0);
        costLabel.Text = data.Cost;
        defaultTooltipPosition = new Vector2(data.TooltipPosition.X, data.TooltipPosition.Y);
    }

    /// <summary>
    /// Tries left before right, the other way round than the base.
    /// </summary>
    protected override void ComputePosition(Vector3 center, Vector2 extent) =>
        ComputePosition(center, extent, CheckAbove, CheckLeft, CheckRight, CheckBelow);

    protected override bool CheckAbove(Vector3 center, Vector2 extent, Vector2 viewportPosition, Vector2 viewportExtent)
    {
        if (!base.CheckAbove(center, extent, viewportPosition, viewportExtent))
            return false;
        // A position of almost zero counts as none given, and the base's place stands.
        if (defaultTooltipPosition.LengthSquared() < 1e-10f)
            return true;
        // Only X is replaced; Y stays as the base found it. The frame has moved sideways, so the
        // arrow is set again.
        Transform.LocalPosition = new Vector3(defaultTooltipPosition.X, Transform.LocalPosition.Y, 0);
        SetArrowPosition(DownArrow, center);
        return true;
    }
}

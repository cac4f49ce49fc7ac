namespace Zorv.Screens;

/// <summary>How far a run came: its streets along a bar.</summary>
public sealed class UIMiniGameShootingArriveSection : Behaviour
{
    [Bind] public Slider ClearSlider = null!;
    [Bind] public SceneObject[] SectionIcons = [];

    /// <summary>Where there are more icons than sections, the first ones are hidden. A single section fills the bar.</summary>
    public void SetData(float sliderWidth, int sectionCount, int arriveSectionCount)
    {
        var last = sectionCount - 1;
        for (var i = 0; i < SectionIcons.Length; i++)
        {
            var (icon, section) = (SectionIcons[i], last - (SectionIcons.Length - 1 - i));
            icon.SetActive(section >= 0);
            icon.Transform.Find("ClearBG")?.SceneObject.SetActive(section >= 0 && section < arriveSectionCount);
            icon.Transform.LocalPosition = icon.Transform.LocalPosition with { X = last > 0 ? sliderWidth / last * section : sliderWidth };
        }
        ClearSlider.Value = last > 0 ? (arriveSectionCount - 1f) / last : 1;
    }
}

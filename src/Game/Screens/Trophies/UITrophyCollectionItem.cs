/*
 * Draws one trophy card from a furniture id, taking ownership from the cafe data and picture and
 * grade from the tables.
 */
namespace Zorv.Screens;

/// <summary>One trophy's card.</summary>
public sealed class UITrophyCollectionItem : Behaviour
{
    /// <summary>
    /// Opacity of a card whose trophy isn't owned.
    /// </summary>
    private const float Missing = 0.8f;

    [Bind] public Picture FurnitureTexture = null!;
    [Bind] public Label StarGradeLabel = null!;
    [Bind] public SceneObject Selected = null!, NotOwnedWidget = null!, GradeWidget = null!;
    [Bind] public Widget OwnedWidget = null!;

    public void SetData(long furnitureId, bool isSelected)
    {
        var isOwned = ZorvAccount.Instance.CafeInfo.IsTrophyOwned(furnitureId);
        var row = DataManager.Need<CafeData>().GetFurniture(furnitureId);
        // An id without a table row gives an empty icon name and no grade, so a reused card
        // doesn't keep the earlier trophy's text.
        UIService.SetFurnitureParcelTexture(FurnitureTexture, row.IsEmpty ? "" : row.Icon);
        StarGradeLabel.Text = row.IsEmpty ? "" : $"{row.StarGradeInit}";
        OwnedWidget.Alpha = isOwned ? 1 : Missing;
        Selected.SetActive(isSelected);
        GradeWidget.SetActive(isOwned);
        NotOwnedWidget.SetActive(!isOwned);
    }
}

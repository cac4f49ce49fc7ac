/*
 * Shows the gear of one student as a card that is empty, mounted, ready to mount or locked.
 * SetData derives the state from the account's gear and the data row and then fills the texts and
 * images, while PlayCanMountedTween drives the dimming on its own.
 */
namespace Zorv.Screens;

/// <summary>A student's keepsake, or what she needs before she shows it.</summary>
public sealed class UIGearCard : Behaviour
{
    [Bind(Optional = true)] public SceneObject? dot, lockCover, notMounted, mounted, empty, tierObj;
    [Bind(Optional = true)] public Label? openLevelLabel, levelLabel, tierLabel;
    [Bind(Optional = true)] public Picture[] images = [];
    [Bind(Optional = true)] public List<Picture> gearBGs = [];
    [Bind(Optional = true)] public TweenAlpha? dim;

    public void SetData(CharacterObject character)
    {
        var gear = ZorvAccount.Instance.GearListInfo.Find(character.ServerId);
        // Without gear the row of tier 1 is taken, whose favor level is the condition for opening.
        var hasRow = DataManager.Need<GearData>().TryGetGearDataByCharacterId(character.UniqueId, gear?.Tier ?? 1, out var row);
        var isKnown = hasRow && character.FavorRank >= row.OpenFavorLevel;
        Utility.SetActive(empty, !hasRow);
        // With a row, one of the next three is on. If the row asks for rank 15, rank 14 shows the
        // lock and rank 15 the card that can be mounted.
        Utility.SetActive(mounted, hasRow && gear != null);
        Utility.SetActive(notMounted, hasRow && gear == null && isKnown);
        Utility.SetActive(lockCover, hasRow && gear == null && !isKnown);
        Utility.SetActive(tierObj, hasRow && gear != null);
        SetDot(hasRow && RedDotService.IsGearRedDotOn(character));
        if (!hasRow)
            return;
        foreach (var ground in gearBGs)
            ground.SceneObject.SetActive(true);
        Utility.SetText(openLevelLabel, $"{row.OpenFavorLevel}");
        // A student without gear gets an object built from the row, so that the card can show a
        // preview.
        var shown = gear ?? new GearObject(GearDBFactory.Create(row.Id));
        Utility.SetText(levelLabel, UIService.GetParcelLevelText(shown.Level));
        Utility.SetText(tierLabel, UIService.GetParcelTierText(shown.Tier));
        foreach (var image in images)
            UIService.SetEquipmentParcelTexture(image, shown.TextureDir);
    }

    public void SetDot(bool isOn) => Utility.SetActive(dot, isOn);

    public void PlayCanMountedTween(CharacterObject character)
    {
        if (dim == null)
            return;
        dim.Enabled = RedDotService.CanEquipGear(character);
        // The reset comes in both cases, so a dimming that is switched off rests at its start and
        // not halfway.
        dim.ResetToBeginning();
        if (dim.Enabled)
            dim.PlayForward();
    }
}

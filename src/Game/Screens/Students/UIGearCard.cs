namespace Zorv.Ui;

/// <summary>A student's keepsake, or what she needs before she shows it.</summary>
public sealed class UIGearCard : Behaviour
{
    [Bind(Optional = true)] public SceneObject? dot, lockCover, notMounted, mounted, empty, tierObj;
    [Bind(Optional = true)] public Label? openLevelLabel, levelLabel, tierLabel;
    [Bind(Optional = true)] public Picture[] images = [];
    [Bind(Optional = true)] public List<Picture> gearBGs = [];
    [Bind(Optional = true)] public TweenAlpha? dim;

    private static void Show(SceneObject? node, bool isShown)
    {
        if (node != null)
            node.SetActive(isShown);
    }

    private static void SetText(Label? label, string text)
    {
        if (label != null)
            label.Text = text;
    }

    public void SetData(CharacterObject character)
    {
        var gear = ZorvAccount.Instance.GearListInfo.Find(character.ServerId);
        var hasRow = DataManager.Need<GearData>().TryGetGearDataByCharacterId(character.UniqueId, gear?.Tier ?? 1, out var row);
        var isKnown = hasRow && character.FavorRank >= row.OpenFavorLevel;
        Show(empty, !hasRow);
        Show(mounted, hasRow && gear != null);
        Show(notMounted, hasRow && gear == null && isKnown);
        Show(lockCover, hasRow && gear == null && !isKnown);
        Show(tierObj, hasRow && gear != null);
        SetDot(hasRow && RedDotService.IsGearRedDotOn(character));
        if (!hasRow)
            return;
        foreach (var ground in gearBGs)
            ground.SceneObject.SetActive(true);
        SetText(openLevelLabel, $"{row.OpenFavorLevel}");
        var shown = gear ?? new GearObject(GearDBFactory.Create(row.Id));
        SetText(levelLabel, UIService.GetParcelLevelText(shown.Level));
        SetText(tierLabel, UIService.GetParcelTierText(shown.Tier));
        foreach (var image in images)
            UIService.SetEquipmentParcelTexture(image, shown.TextureDir);
    }

    public void SetDot(bool isOn) => Show(dot, isOn);

    public void PlayCanMountedTween(CharacterObject character)
    {
        if (dim == null)
            return;
        dim.Enabled = RedDotService.CanEquipGear(character);
        dim.ResetToBeginning();
        if (dim.Enabled)
            dim.PlayForward();
    }
}

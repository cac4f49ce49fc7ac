/*
 * Shows one piece of equipment in words and pictures, and runs the popup that puts such a piece on
 * a student. An owned piece and a bare table row take different ways into the info panel but meet
 * in Fill, after which each way sets the experience, gauge and maximum mark itself. In the popup,
 * Initialize picks the candidate for a slot, RefreshUI shows it on the card and in the panel, and
 * a click sends the request. The popup closes when the response message arrives, not on the click.
 */
namespace Zorv.Screens;

/// <summary>A piece in words and values: one that is owned, or a row of its table.</summary>
public sealed class UIEquipmentInfo : Behaviour
{
    [Bind(Optional = true)] public Label? NameText, EquipCategoryLabel, ExpText, AmountLabel;
    [Bind(Optional = true)] public Slider? LevelGauge;
    [Bind(Optional = true)] public SceneObject? MaxLevelIconImage, Tier;
    [Bind(Optional = true)] public Picture? ItemImage;
    [Bind(Optional = true)] public Sprite? RarityBg;
    [Bind(Optional = true)] public Label[] TierText = [], LvText = [];
    [Bind(Optional = true)] public HeroStatTypeValueDisplay[] StatDisplays = [];
    [Bind(Optional = true)] public TooltipButton? TooltipButton;

    /// <summary>
    /// A lookup that yields null ends in the overload below, which hides the panel.
    /// </summary>
    public void SetData(long serverId) => SetData(ZorvAccount.Instance.EquipmentInventory.Find(serverId));

    public void SetData(EquipmentObject? item)
    {
        // The null check comes after this line so that a missing piece switches the panel off, and
        // the next real piece switches it on again.
        SceneObject.SetActive(item != null);
        if (item == null)
            return;
        Fill(item.UniqueId, item.Name, item.Category, item.Tier, item.Level, item.TextureDir, item.LevelStats);
        Utility.SetText(ExpText, item.GetExpText(true));
        Utility.SetText(AmountLabel, $"x{item.StackCount}");
        if (LevelGauge != null)
            LevelGauge.Value = item.GetExpRatio();
        if (MaxLevelIconImage != null)
            MaxLevelIconImage.SetActive(item.IsMaxLevel);
    }

    public void SetData(EquipmentExcel row)
    {
        SceneObject.SetActive(true);
        // A row has no level of its own, so it is shown at level 1 with the minimum of each stat.
        // When the stat row is empty, Fill gets an empty list and blanks the displays.
        var stats = DataManager.Need<EquipmentItemData>().GetEquipmentStatExcel(row.Id);
        Fill(row.Id, DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Equipment, row.Id), row.EquipmentCategory, row.TierInit, 1,
            row.Icon, stats.IsEmpty ? []
                : [.. Enumerable.Range(0, stats.StatTypeLength).Select(i => (stats.StatType(i), stats.MinStat(i)))]);
        Utility.SetText(ExpText, "-");
        if (LevelGauge != null)
            LevelGauge.Value = 0;
        if (MaxLevelIconImage != null)
            MaxLevelIconImage.SetActive(false);
    }

    private void Fill(long id, string name, EquipmentCategory category, long tier, int level, string? icon,
        List<(EquipmentOptionType Type, long Value)> stats)
    {
        Utility.SetText(NameText, name);
        Utility.SetText(EquipCategoryLabel, UIService.GetEquipmentCategoryString(category));
        // Pieces of an experience category have no tier worth showing, so the mark goes off for
        // them.
        if (Tier != null)
            Tier.SetActive(!EquipmentService.IsExpCategory(category));
        foreach (var label in TierText)
            label.Text = UIService.GetParcelTierText(tier);
        foreach (var label in LvText)
            label.Text = UIService.GetParcelLevelText(level);
        UIService.SetEquipmentParcelTexture(ItemImage, icon);
        if (DataManager.Need<EquipmentItemData>().TryGetEquipmentData(id, out var row))
            UIService.SetCardRarityBgSprite(RarityBg, row.Rarity);
        if (TooltipButton != null)
            TooltipButton.ParcelKey = new(ParcelType.Equipment, id);
        // The loop runs over the displays, not the stats: with three displays and two stats the
        // third is blanked, and stats beyond the last display are left out. A stat of type None
        // blanks its display too.
        for (var i = 0; i < StatDisplays.Length; i++)
            if (i < stats.Count && stats[i].Type != EquipmentOptionType.None)
                StatDisplays[i].Set(stats[i].Type, stats[i].Value, "[2C4663]");
            else
                StatDisplays[i].SetEmptyStat();
    }
}

/// <summary>Puts the first piece that fits into a free slot.</summary>
public sealed class UIEquipmentChangePopup : UIBase
{
    [Bind] public UIEquipmentInfo EquipmentInfo = null!;
    [Bind] public ZorvButton EquipButton = null!;
    [Bind(Optional = true)] public SceneObject? EquipButtonDisable;
    [Bind] public UIEquipmentCard EquipmentCard = null!;

    private CharacterObject? characterObject;
    private EquipmentObject? curEquipment;
    private int slotIndex;

    protected override void OnCreate()
    {
        base.OnCreate();
        EquipButton.onClick.Add(OnClickEquip);
        this.Hear<EquipmentEquipResponseMessage>(_ =>
        {
            // The detail screen is touched only while it is active. It takes its new data first,
            // then the motion is applied for the slot that was chosen.
            if (UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true } detail)
            {
                detail.SetData();
                detail.ApplyEquipMountMotion(slotIndex);
            }
            UIManager.Instance.Close(this);
        });
    }

    public void Initialize(CharacterObject character, int equipmentSlot)
    {
        characterObject = character;
        slotIndex = equipmentSlot;
        // The order of the category's list decides, since the first row with Wear set is taken. An
        // empty result means that none was found and leaves curEquipment null, which RefreshUI
        // shows as a disabled button.
        var first = DataManager.Need<EquipmentItemData>().GetEquipmentFromCategory(character.GetEquipmentItemCategory(equipmentSlot))
            .Find(static row => row.Wear);
        curEquipment = first.IsEmpty ? null : ZorvAccount.Instance.EquipmentInventory.FindEquipment(first.Id, false);
        RefreshUI();
    }

    /// <summary>The piece is put on as new: level 1, whatever the stack's record says.</summary>
    public void RefreshUI()
    {
        Utility.SetActive(EquipButton, curEquipment != null);
        if (EquipButtonDisable != null)
            EquipButtonDisable.SetActive(curEquipment == null);
        EquipmentCard.SetData(curEquipment, false, RewardTag.Default);
        EquipmentInfo.SetData(curEquipment);
        // This has to follow the two SetData calls, because they write the stack's own level and
        // experience into the same labels. The experience then reads as 0 out of what level 1 of
        // this tier requires.
        if (EquipmentCard.LevelText != null)
            EquipmentCard.LevelText.Text = UIService.GetParcelLevelText(1);
        if (EquipmentInfo.ExpText != null)
            EquipmentInfo.ExpText.Text = curEquipment is EquipmentObject piece
                ? $"0/{DataManager.Need<EquipmentItemData>().GetRequiredExpToLevelUp(1, (int)piece.Tier)}" : "-";
    }

    public void OnClickEquip()
    {
        // Without a student or a piece there is nothing to send, so a click before Initialize or
        // with no candidate does nothing.
        if (characterObject == null || curEquipment == null)
            return;
        NetworkTaskManager.Send(new EquipmentEquipNetworkTask
        {
            CharacterId = characterObject.ServerId,
            Slot = slotIndex,
            EquipServerId = curEquipment.ServerId,
        });
    }

    public override void Sample() => Initialize(SampleAccount.Fill().CharacterInventory.All.Last(), 0);
}

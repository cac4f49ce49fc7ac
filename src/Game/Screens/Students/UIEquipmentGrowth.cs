/*
 * Shows a student's worn pieces as tabs and opens under the chosen tab the panel that suits its
 * piece. Initialized must hand over the student before OnOpened selects a tab; the tab
 * controller's change event then reaches OnEquipmentTabChanged, which shows and fills at most one
 * of three panels. Those panels lock input through CanInput, send their requests and come back
 * through CoPresent, which plays an effect and ends in Renew. The saved batch flag, read through
 * IsBatch, switches the tabs off and hides the three panels in favour of Batch.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>What one student wears, a tab a slot, and below it whatever can be done with the piece: levels, or the next tier.</summary>
public sealed class UIEquipmentGrowth : UIBase
{
    [Bind] public IntTabController EquipmentTab = null!;
    [Bind] public List<UIEquipmentGrowthSlot> EquipmentGrowthSlots = [];
    [Bind] public UIGearCard GearCardSlot = null!;
    [Bind] public UIEquipmentGrowth_LevelUpEstimation LevelUp = null!;
    [Bind] public UIEquipmentGrowth_Transcendence Transcendence = null!;
    [Bind] public UIGearGrowth_Transcendence GearTranscendence = null!;

    /// <summary>Everything that she wears, in one go.</summary>
    [Bind(Optional = true)] public UIEquipmentBatchGrowth? Batch;
    [Bind(Optional = true)] public ZorvToggle? BatchGrowthToggle;

    private CharacterObject? characterObject;
    /// <summary>
    /// True lets OnOpened jump to the first worn slot; false keeps the tab that is already
    /// selected.
    /// </summary>
    private bool isRefreshTabSetting = true;
    /// <summary>
    /// The running input lock, or null while this screen blocks nothing.
    /// </summary>
    private IDisposable? hold;

    private static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>The keepsake is the last tab.</summary>
    internal static int gearSlotIndex => (int)ConstData.CommonData.CharacterEquipmentGearSlot - 1;

    protected override void OnCreate()
    {
        base.OnCreate();
        EquipmentTab.OnChanged += OnEquipmentTabChanged;
        if (BatchGrowthToggle == null)
            return;
        BatchGrowthToggle.Initialize();
        BatchGrowthToggle.OnChanged += (_, on) => OnChanged(on);
    }

    private static EquipmentBatchGrowthModeSaveData BatchRecord =>
        ClientSaveDataRepository.Instance.Get<EquipmentBatchGrowthModeSaveData>();

    /// <summary>
    /// Needs both the optional panel and the saved flag, so a layout without Batch works piece by
    /// piece whatever was saved.
    /// </summary>
    private bool IsBatch => Batch != null && BatchRecord.IsBatchMode;

    /// <summary>The player's choice holds until she changes it.</summary>
    private void OnChanged(bool on)
    {
        if (Batch == null || characterObject is not CharacterObject character)
            return;
        // Saves on a real change; a toggle set from the record itself, as in OnOpened, writes
        // nothing.
        if (BatchRecord.IsBatchMode != on)
        {
            BatchRecord.Set(on);
            BatchRecord.Save();
        }
        // The record must be written by now: SetSlotData and SetToggle both lead to code that
        // reads IsBatch, and would otherwise follow the old mode.
        Batch.SceneObject.SetActive(on);
        SetSlotData();
        SetToggle(EquipmentTab.Current);
        if (on)
            Batch.SetData(character);
    }

    /// <summary>After all that was planned has grown.</summary>
    public void RenewBatch()
    {
        Renew(EquipmentTab.Current);
        if (Batch != null && characterObject is CharacterObject character)
            Batch.SetData(character);
    }

    public void Initialized(CharacterObject charObj, bool isRefreshTabSetting)
    {
        characterObject = charObj;
        this.isRefreshTabSetting = isRefreshTabSetting;
        SetSlotData();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        UIManager.Instance.RecordLogEnterUI(Name);
        if (characterObject is not CharacterObject character)
            return;
        // The lowest worn slot wins: with slots 1 and 2 worn and 0 empty this gives 1. With none
        // worn it falls back to the keepsake's tab.
        var first = Enumerable.Range(0, EquipmentGrowthSlots.Count).Where(character.IsEquipped).DefaultIfEmpty(gearSlotIndex).First();
        SetToggle(isRefreshTabSetting ? first : EquipmentTab.Current);
        if (BatchGrowthToggle != null)
            BatchGrowthToggle.Value = BatchRecord.IsBatchMode;
    }

    public override void OnClosed()
    {
        // A lock still held when the screen closes would outlive it, so it is given back here.
        CanInput(true);
        base.OnClosed();
    }

    public void SetSlotData()
    {
        if (characterObject is not CharacterObject character)
            return;
        for (var i = 0; i < EquipmentGrowthSlots.Count; i++)
        {
            // The loop index serves as slot number and tab key alike. An empty slot passes on
            // whatever Find gives for its id, and the slot's SetData accepts null.
            EquipmentGrowthSlots[i].SetData(character, Account.EquipmentInventory.Find(character.GetEquipmentItemServerId(i)), i);
            EnableTab(i, character.IsEquipped(i));
        }
        GearCardSlot.SetData(character);
        EnableTab(gearSlotIndex, Account.GearListInfo.HasGear(character.ServerId));
    }

    /// <summary>
    /// Batch mode overrules isOn, so tabs stay untouchable there. Keys that the controller lacks,
    /// or tabs without a TouchArea, are passed over.
    /// </summary>
    private void EnableTab(int key, bool isOn)
    {
        if (EquipmentTab.Keys.Contains(key) && EquipmentTab[key].GetComponent<TouchArea>() is TouchArea area)
            area.Enabled = isOn && !IsBatch;
    }

    public void SetToggle(int index) => EquipmentTab.SetTab(index);

    /// <summary>Blocked while a request and its presentation run.</summary>
    public void CanInput(bool value)
    {
        // The old lock goes before a new one is taken, so two calls with false in a row leave one
        // lock, which a single true releases.
        hold?.Dispose();
        hold = value ? null : InputProtecter.Hold(InputLayer.Animation);
    }

    private void OnEquipmentTabChanged(bool on, int key)
    {
        if (!on || characterObject is not CharacterObject character)
            return;
        // At most one of gear and piece is set, because the key is either the keepsake's or a worn
        // slot's. With both null the three panels below are hidden.
        var gear = key == gearSlotIndex ? Account.GearListInfo.Find(character.ServerId) : null;
        var piece = key == gearSlotIndex ? null : Account.EquipmentInventory.Find(character.GetEquipmentItemServerId(key));
        GearTranscendence.SceneObject.SetActive(gear != null && !IsBatch);
        LevelUp.SceneObject.SetActive(piece is { IsMaxLevel: false } && !IsBatch);
        Transcendence.SceneObject.SetActive(piece is { IsMaxLevel: true } && !IsBatch);
        // The hidden panels keep their old data in batch mode; leaving it goes through SetToggle
        // to fill them again.
        if (IsBatch)
            return;
        if (gear != null)
            GearTranscendence.SetData(gear);
        else if (piece is { IsMaxLevel: false })
            LevelUp.SetData(piece, key);
        else if (piece != null)
            Transcendence.SetData(piece.ServerId, key);
    }

    /// <summary>Plays a panel's effect, and gives the input back whatever becomes of it.</summary>
    public IEnumerator CoPresent(ClipPlayer? effect, int slotIndex)
    {
        try
        {
            if (effect is { Clip: AnimationClip clip })
            {
                effect.SceneObject.SetActive(true);
                yield return Utility.Play(effect, clip.Name, false, null);
                effect.SceneObject.SetActive(false);
            }
        }
        finally
        {
            CanInput(true);
        }
        // Stands after the finally block, so the screen is refilled once the effect has run to its
        // end, or at once when there is no clip.
        Renew(slotIndex);
    }

    /// <summary>After something has grown: the tabs, the piece and the student behind.</summary>
    public void Renew(int slotIndex)
    {
        // Slots come first, then the tab, whose change event picks the panel anew: a piece that
        // has just reached its highest level moves from LevelUp to Transcendence.
        SetSlotData();
        SetToggle(slotIndex);
        if (UIManager.Instance.Get<UICharacterDetail>() is { SceneObject.ActiveSelf: true } detail)
            detail.SetData();
    }

    public override void Sample() => Initialized(SampleAccount.Fill().CharacterInventory.All.First(), true);

    /// <summary>One piece planned, the choice of the mode left as it was.</summary>
    public void SampleBatch()
    {
        BatchGrowthToggle!.Value = true;
        BatchRecord.Set(false);
        BatchRecord.Save();
        Batch!.equipmentSlots[0].maxBtn.onClick.ForEach(static call => call.Execute());
    }
}

/// <summary>One slot's tab.</summary>
public sealed class UIEquipmentGrowthSlot : Behaviour
{
    [Bind] public UIEquipmentCard Card = null!;
    [Bind(Optional = true)] public SceneObject? Dot;

    public void SetData(CharacterObject charObj, EquipmentObject? equipAsset, int slotIndex)
    {
        // A worn piece shows itself. An empty slot shows the base tier item of the category it
        // takes, and if the table has none, neither call fills the card.
        if (equipAsset != null)
            Card.SetData(equipAsset, false, RewardTag.Default);
        else if (DataManager.Need<EquipmentItemData>()
            .TryGetBaseTierEquipmentFromCategory(charObj.GetEquipmentItemCategory(slotIndex), out var first))
            Card.SetUI(first.Id, 0, RewardTag.Default);
        Card.SetEquipmentMountingSlot(charObj, slotIndex);
        // The tab around it is touched, not the card. An empty slot has nothing to grow: pieces are put on at the student's page.
        Card.EnableInteraction(false);
        Utility.SetActive(Card.plus, false);
        if (Dot != null)
            Dot.SetActive(RedDotService.IsEquipmentRedDotOn(equipAsset));
    }
}

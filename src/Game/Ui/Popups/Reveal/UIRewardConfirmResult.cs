/*
 * Shows one entry at a time for UIRewardConfirm. The caller sets the duplicate popup first, since
 * IsNew is read from it, then fills in the info, the picture and the background, and hides the
 * entry by its type before the next one. Character portraits arrive through a callback and may
 * come too late, which the counter asked guards against. Rewards for duplicates are both put in
 * the slots and added to the caller's list.
 */
namespace Zorv.Ui;

/// <summary>What stays to be read of an entry: her picture, her name, and what a second copy of her brought.</summary>
public sealed class UIRewardConfirmResult : Behaviour
{
    [Bind] public SceneObject overLabPopup = null!;
    [Bind] public SceneObject rBG = null!, srBG = null!, ssrBG = null!;
    [Bind] public Widget spineRenderOrder = null!;
    [Bind] public SceneObject objImgCharacter = null!, objImgTSS = null!, objImgEquipment = null!;
    [Bind] public SceneObject spineForntParentCharacter = null!;
    [Bind] public Picture equipmentTexture = null!;
    [Bind] public UIRewardConfirmRightInfoCharacter uiRewardConfirmRightInfoCharacter = null!;
    [Bind] public UIRewardConfirmRightInfoTSS uiRewardConfirmRightInfoTSS = null!;
    [Bind] public SceneObject uIRewardConfirmRightInfoEquipment = null!;
    [Bind] public UIRewardConfirmBottomCharacterInfo uiRewardConfirmBottomCharacterInfo = null!;
    [Bind] public UIRewardConfirmBottomOtherInfo uiRewardConfirmBottonOtherInfo = null!;
    [Bind] public ModelStage vehicle = null!;
    [Bind] public UIGachaRewardItem[] rewardItems = [];

    /// <summary>
    /// Number of the latest portrait request; a callback holding an older number knows that it has
    /// been overtaken.
    /// </summary>
    private int asked;

    public SceneObject OverLabPopup => overLabPopup;

    public UIRewardConfirmBottomCharacterInfo CharacterSpeech => uiRewardConfirmBottomCharacterInfo;

    /// <summary>
    /// The popup for duplicates doubles as the record of newness, so its state must be set before a
    /// SetResultInfo method is called.
    /// </summary>
    private bool IsNew => !overLabPopup.ActiveSelf;

    /// <summary>
    /// Beside the panel itself, this turns off just the parts that the given type uses, so the type
    /// must be that of the entry last shown.
    /// </summary>
    public void HideRewardConfirmResult(ParcelType type)
    {
        SceneObject.SetActive(false);
        switch (type)
        {
            case ParcelType.TSS:
                objImgTSS.SetActive(false);
                Utility.SetActive(uiRewardConfirmRightInfoTSS, false);
                Utility.SetActive(uiRewardConfirmBottonOtherInfo, false);
                break;
            case ParcelType.Equipment:
                objImgEquipment.SetActive(false);
                uIRewardConfirmRightInfoEquipment.SetActive(false);
                Utility.SetActive(uiRewardConfirmBottonOtherInfo, false);
                break;
            case ParcelType.Character:
                objImgCharacter.SetActive(false);
                Utility.SetActive(uiRewardConfirmRightInfoCharacter, false);
                Utility.SetActive(uiRewardConfirmBottomCharacterInfo, false);
                break;
        }
    }

    public void SetResultInfoCharacter(CharacterExcel row)
    {
        SceneObject.SetActive(true);
        uiRewardConfirmRightInfoCharacter.SetCharacterInfo(row);
        uiRewardConfirmBottomCharacterInfo.SetCharacterInfo(row, IsNew);
    }

    public void SetResultInfoTSS(CharacterExcel row)
    {
        SceneObject.SetActive(true);
        uiRewardConfirmRightInfoTSS.SetInfoTSS(row);
        uiRewardConfirmBottonOtherInfo.SetInfoTSS(row, IsNew);
    }

    public void SetResultInfoEquipment(EquipmentExcel row)
    {
        SceneObject.SetActive(true);
        uIRewardConfirmRightInfoEquipment.SetActive(true);
        uiRewardConfirmBottonOtherInfo.SetInfoEquipment(row, IsNew);
    }

    /// <summary>
    /// N leaves the three backgrounds as they are.
    /// </summary>
    public void SetResultRarityBG(Rarity rarity)
    {
        if (rarity == Rarity.N)
            return;
        rBG.SetActive(rarity == Rarity.R);
        srBG.SetActive(rarity == Rarity.SR);
        ssrBG.SetActive(rarity == Rarity.SSR);
    }

    /// <summary>
    /// Removes the portrait of the previous entry first. For equipment and vehicles the lookup
    /// stands in the case guard, so an unknown id turns nothing on.
    /// </summary>
    public void SetSpine(ParcelType type, long id)
    {
        Utility.DestroyAllChild(spineForntParentCharacter.Transform);
        switch (type)
        {
            case ParcelType.Character:
                LoadPortrait(id);
                break;
            case ParcelType.Equipment when DataManager.Need<EquipmentItemData>().TryGetEquipmentData(id, out var equipment):
                objImgEquipment.SetActive(true);
                UIService.SetEquipmentParcelTexture(equipmentTexture, equipment.Icon);
                break;
            case ParcelType.TSS when DataManager.Need<CharacterData>().TryGetCharacterData(id, out var row):
                objImgTSS.SetActive(true);
                vehicle.Show(row.SpineResourceName);
                break;
        }
    }

    private void LoadPortrait(long id)
    {
        objImgCharacter.SetActive(true);
        var mine = ++asked;
        // Closes this input layer until the portrait callback opens it again.
        UIManager.CanInputLayer[InputLayer.Temp1] = false;
        UIService.LoadPortraitSpineCharacterAsync(id, spineForntParentCharacter, spineRenderOrder, portrait =>
        {
            // Stands before the tests below, so that a failed or outdated load also gives the
            // input back.
            UIManager.CanInputLayer[InputLayer.Temp1] = true;
            if (portrait == null)
                return;
            // If request 4 answers after request 5 was made, 4 differs from asked, and its
            // portrait is destroyed instead of joining the newer one.
            if (this == null || mine != asked)
            {
                Destroy(portrait.SceneObject);
                return;
            }
            portrait.PlayUIDefaultAnimation();
            // Inactive areas are included in the search, so that one activated later doesn't take
            // touches either.
            foreach (var area in portrait.GetComponentsInChildren<TouchArea>(includeInactive: true))
                area.Enabled = false;
        }, true, false);
    }

    /// <summary>Shown, and added to what the whole draw brought.</summary>
    public void SetOverLabRewardList(long characterId, List<ParcelInfo> rewardList, PickupDuplicateBounsExcelData? duplicateBounsData)
    {
        // Slots filled for an earlier duplicate are put away first, as this one may need fewer.
        foreach (var item in rewardItems)
            Utility.SetActive(item, false);
        // ToList makes a separate list, so adding the bonus below doesn't change the rewards held
        // by the table data.
        var rewards = DataManager.Need<CharacterData>().TryGetCharacterDuplicatedRewardData(characterId, out var duplicate)
            ? duplicate!.DuplicateRewards.ToList() : [];
        // Index at which the bonus will stand, if there is one; the loop marks that reward by it.
        var usual = rewards.Count;
        if (duplicateBounsData != null)
            rewards.Add(duplicateBounsData.RewardParcelInfo);
        var shown = 0;
        // Zero amounts take no slot. With amounts 30 and 0 and a bonus of 50, usual is 2: the 30
        // goes to slot 0, the 0 is passed over, and the 50 goes to slot 1 with the last argument
        // true.
        for (var i = 0; i < Math.Min(rewards.Count, rewardItems.Length); i++)
        {
            if (rewards[i].Amount == 0)
                continue;
            rewardItems[shown++].SetUI(rewards[i].Key.Id, rewards[i].Amount, i == usual);
            rewardList.Add(new ParcelInfo(rewards[i].Key, rewards[i].Amount));
        }
    }
}

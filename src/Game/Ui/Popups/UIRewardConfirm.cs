/*
 * Walks through a queue of students: RewardInit fills it and shows the first, and each Next shows
 * another or, once the queue is empty, closes the popup.
 */
namespace Zorv.Ui;

/// <summary>Shows the students who came, one after another.</summary>
public sealed class UIRewardConfirm : UIBase
{
    [Bind] public Picture portrait = null!;
    [Bind] public Label nameLabel = null!;
    [Bind] public SceneObject newMark = null!;

    private readonly Queue<RewardConfirmData> entries = [];

    public void RewardInit(List<RewardConfirmData> rewardConfirmDatas, List<PickupDuplicateBounsExcelData>? pickupList = null)
    {
        // Entries left from an earlier call are dropped. An empty list closes the popup at once;
        // with one entry, the first Next after this call does.
        entries.Clear();
        foreach (var entry in rewardConfirmDatas)
            entries.Enqueue(entry);
        Next();
    }

    public void Next()
    {
        if (!entries.TryDequeue(out var entry))
        {
            UIManager.Instance.Close(this);
            return;
        }
        UIService.SetCharacterCollectionTexture(portrait, DataManager.Need<CharacterData>().GetCharacterData(entry.Id).CollectionTexturePath);
        nameLabel.Text = DataManager.Get<LocalizeEtcData>()?.GetName(ParcelType.Character, entry.Id) ?? "";
        newMark.SetActive(entry.isNew);
    }

    /// <summary>
    /// Back moves on to the next student, so the popup closes only after the last one.
    /// </summary>
    public override void OnBack() => Next();

    public override void Sample() => RewardInit([new(ParcelType.Character, 10001, true)]);
}

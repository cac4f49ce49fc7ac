using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>One student's conversation. It opens at the first unread message, otherwise at its end.</summary>
public sealed class UIAcademyMessangerMessageList : TallRowPopulator<UIAcademyMessangerMessageUnit>
{
    private const float LeastRowHeight = 170;

    private long serverId;

    /// <summary>Of the entry that carries the unread mark; -1 for none.</summary>
    private int unreadMessageIndex = -1;

    /// <summary>Whose student is told what she has just written.</summary>
    public UIAcademyMessangerStudentPopulator? StudentPopulator { get; set; }

    private static ChirrupInfoComponent Messages => ZorvAccount.Instance.ChirrupInfo;

    protected override float CellHeight => LeastRowHeight;

    /// <summary>What was read of the conversation before is sent first.</summary>
    public long ServerId
    {
        get => serverId;
        set
        {
            if (serverId != value)
                Messages.SyncMessageGroupsByCache(serverId);
            serverId = value;
        }
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        scrollView.DisableDragIfFits = true;
        this.Hear<ChirrupReadSyncMessage>(HandleChirrupReadSyncMessage);
    }

    protected override void OnEnable() => Refresh();

    protected override void OnDisable()
    {
        if (UIManager.IsAlive)
            Messages.SyncMessageGroupsByCache(serverId);
    }

    public void Refresh() => StartRoutine(CoRefresh());

    /// <summary>The view's size is final at the frame's end.</summary>
    private IEnumerator CoRefresh()
    {
        yield return WaitEndOfFrame.Instance;
        var histories = Messages.TryGetHistories(serverId, out var found) ? found : [];
        unreadMessageIndex = histories.FindIndex(static history => !history.IsRead);
        // A conversation that is all new needs no mark.
        if (unreadMessageIndex == 0)
            unreadMessageIndex = -1;
        scrollView.Panel.UpdateAnchors();
        if (unreadMessageIndex < 0)
        {
            InitTableView(histories.Count);
            yield break;
        }
        LayOut(histories.Count, unreadMessageIndex);
        scrollView.ResetPosition();
        // The view begins with the mark, as far as there is something below it: what fits stays whole.
        var region = scrollView.Panel.FinalRegion;
        var way = region.Top - itemPool[0].Transform.LocalPosition.Y;
        if (dataTracker.TryGetValue(histories.Count - 1, out var slot))
            way = Math.Min(way, region.Bottom - (itemPool[slot].Transform.LocalPosition.Y - itemPool[slot].GetHeight()));
        if (way > 0)
            scrollView.MoveRelative(Vector3.UnitY * way);
    }

    public override void InitTableView(int itemCount) => LayOutAtEnd(itemCount);

    public override void SetItemData(UIAcademyMessangerMessageUnit item, int dataIndex)
    {
        base.SetItemData(item, dataIndex);
        item.SetData(Messages.GetHistory(serverId, dataIndex), dataIndex == unreadMessageIndex);
    }

    public void UpdateTotalCount()
    {
        var added = Messages.GetCharacterMessageCount(serverId) - TotalItemCount;
        if (added < 1)
            return;
        AddItem(added);
        if (!scrollView.IsDragging)
            ShowEnd();
    }

    public void HideFavorScheduleButton(long scheduleId) => itemPool.ForEach(row => row.HideFavorScheduleButton(scheduleId));

    public void OnFeedbackMessageUpdated(AcademyMessageData message)
    {
        if (StudentPopulator != null)
            StudentPopulator.OnFeedbackMessageUpdated(serverId, message);
    }

    private void HandleChirrupReadSyncMessage(ChirrupReadSyncMessage message)
    {
        if (message.Error == WebAPIErrorCode.None && message.ServerId == serverId)
            UpdateTotalCount();
    }
}

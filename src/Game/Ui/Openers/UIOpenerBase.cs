/*
 * Holds what the shortcuts share: an id by which they compare, a target parcel with its count, and
 * helpers for messages and server requests. Derived openers implement the instance OpenUI; the
 * static overloads choose an opener for a screen name and run it at once.
 */
namespace Zorv.Ui;

/// <summary>Remembers where a shortcut leads, and brings the player there.</summary>
public abstract class UIOpenerBase
{
    /// <summary>What the shortcut was offered for.</summary>
    protected readonly ParcelKeyPair targetParcel;
    protected readonly long targetCount;

    protected UIOpenerBase(long uniqueId) : this(uniqueId, ParcelKeyPair.Empty, 0)
    {
    }

    protected UIOpenerBase(long uniqueId, ParcelKeyPair targetParcel, long targetCount)
    {
        UniqueId = uniqueId;
        this.targetParcel = targetParcel;
        this.targetCount = targetCount;
    }

    public long UniqueId { get; }

    protected static DateTime Now => ServerClock.Now;

    /// <summary>Two that lead to one place are equal, whatever their kind.</summary>
    public override bool Equals(object? obj) => obj is UIOpenerBase other && other.UniqueId == UniqueId;

    /// <summary>
    /// Built from UniqueId alone, as Equals is, so that equal openers give equal hashes.
    /// </summary>
    public override int GetHashCode() => UniqueId.GetHashCode();

    public abstract void OpenUI();

    /// <summary>
    /// The week dungeon lobby serves two contents, so its name alone doesn't settle which: the
    /// condition WeekDungeon gives WeekDungeon, any other condition gives Chaser.
    /// </summary>
    public static void OpenUI(string? uiName, OpenConditionContent openCondition)
    {
        if (uiName == nameof(UIWeekDungeonLobby))
            new WeekDungeonCategoryUIOpener(openCondition == OpenConditionContent.WeekDungeon ? ContentType.WeekDungeon
                : ContentType.Chaser).OpenUI();
        else
            OpenUI(uiName);
    }

    public static void OpenUI(string? uiName)
    {
        if (!string.IsNullOrEmpty(uiName))
            new ByNameUIOpener(uiName).OpenUI();
    }

    /// <summary>
    /// Clearing on None keeps the target of an earlier shortcut from staying registered.
    /// </summary>
    protected void RegisterTargetParcel()
    {
        if (targetParcel.Type == ParcelType.None)
            TooltipTargetParcel.Clear();
        else
            TooltipTargetParcel.Register(targetParcel, targetCount);
    }

    protected static void ShowMessage(string messageKey) =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(messageKey, null));

    /// <summary>Answers once, with null when the server refused or could not be reached.</summary>
    protected static void Ask<TRequest, TResponse>(TRequest request,
        Action<TResponse?> done) where TRequest : RequestPacket where TResponse : ResponsePacket
    {
        // Filled by the response handler and read by the completion handler, so it is still null
        // there when no response was delivered.
        TResponse? answer = null;
        NetworkTaskManager.Send<CommonNetworkTask>(task => task.InitCommon<TRequest, TResponse>(request, response => answer = response),
            _ => done(answer));
    }
}

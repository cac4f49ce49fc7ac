using System.Collections;

namespace Zorv.Network;

/// <summary>A result message that carries the answer; after a refusal it has none.</summary>
public abstract class AnswerMessage<TResponse> : NetworkResponseMessage where TResponse : ResponsePacket
{
    protected AnswerMessage(WebAPIErrorCode error, TResponse? response) : base(error) => Response = response;

    public TResponse? Response { get; }
}

/// <summary>
/// One call of the server. Each class says only its packet, what the answer changes, and the message that tells of it; sending, waiting
/// and refusals are the same for all.
/// </summary>
public abstract class SessionTask<TRequest, TResponse> : SessionTask where TRequest : RequestPacket where TResponse : ResponsePacket, new()
{
    private static readonly Protocol Expected = new TResponse().Protocol;

    private bool isHandled;

    /// <summary>Null after a refusal, although the task has then ended well.</summary>
    public TResponse? Response { get; private set; }

    public override bool IsAnswered => Response != null;

    protected static ZorvAccount Account => ZorvAccount.Instance;

    /// <summary>News in the answer that this call itself has asked for.</summary>
    protected virtual ServerNotificationFlag ExcludedFlags => ServerNotificationFlag.None;

    protected virtual bool ShowsMissionToast => true;

    protected virtual bool ShowsErrorPopup => true;

    /// <summary>When set, no other claim to a refusal counts, callers' included.</summary>
    protected virtual Func<ErrorPacket, bool>? OnlyClaim => null;

    protected abstract TRequest BuildRequest();

    protected virtual void Apply(TResponse answer)
    {
    }

    /// <summary>Tells the waiting listeners that the call was granted.</summary>
    protected virtual BaseMessage? Done(TResponse answer) => null;

    /// <summary>For listeners that must hear of a refusal too.</summary>
    protected virtual BaseMessage? Ended(WebAPIErrorCode error, TResponse? answer) => answer == null ? null : Done(answer);

    /// <summary>Gives back what this call or its caller has locked, when the call isn't granted. The error is shown after it.</summary>
    protected virtual void Release()
    {
    }

    protected override IEnumerator ProcessSession()
    {
        try
        {
            return Run(BuildRequest());
        }
        catch
        {
            Release();
            throw;
        }
    }

    protected override bool HandleMessage(Protocol protocol, string strMessage, byte[]? bytes)
    {
        var (answered, packet) = NetworkService.ParseReceivedString(strMessage);
        if (answered == Expected)
            Accept(Read(packet));
        else
            Refuse(answered, packet);
        return true;
    }

    protected virtual TResponse Read(string packet) => Deserialize<TResponse>(packet, ExcludedFlags, ShowsMissionToast);

    public void Accept(TResponse answer)
    {
        Apply(answer);
        Response = answer;
        isHandled = true;
        Tell(Ended(WebAPIErrorCode.None, answer));
    }

    protected virtual void Refuse(Protocol answered, string packet)
    {
        isHandled = true;
        Release();
        if (IsQuiet)
        {
            Log.Warning($"{Expected} was refused: {packet}");
            return;
        }
        if (OnlyClaim is Func<ErrorPacket, bool> claim)
        {
            CustomWebAPIErrorAction.Clear();
            CustomWebAPIErrorAction.Add(claim);
        }
        Tell(Ended(HandleWebAPIError(answered, packet, ShowsErrorPopup), null));
    }

    /// <summary>An answer that never came, or can't be read, is a refusal to the listeners that wait for it.</summary>
    protected override void BeforeEnd()
    {
        if (isHandled)
            return;
        isHandled = true;
        Release();
        Tell(Ended(WebAPIErrorCode.APITimeoutError, null));
    }

    protected static void Tell(BaseMessage? message)
    {
        if (message != null)
            MessagingSystem.Instance.TriggerMessage(message);
    }

    /// <summary>Applies everything that the operation granted or took.</summary>
    protected static void SyncParcels(ResponsePacket answer, ParcelResultDB? result, bool showRewards = false, MailDB? mail = null,
        bool tellCurrency = true) =>
        Account.SyncParcelResultDB(answer.SessionKey, answer.Protocol, result, showRewards, mail, tellCurrency);

    /// <summary>Missions that a presentation would hide wait until it is over. The presentation sets it back.</summary>
    protected static void HoldMissionToasts(bool hold)
    {
        if (TaskManager.IsAlive && TaskManager.Instance.GetTask<ToastTask>() is ToastTask toasts)
            toasts.CanShowMissionToast = !hold;
    }
}

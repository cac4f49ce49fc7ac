namespace Zorv.Network;

/// <summary>Told whenever anything of the school's schedules has changed.</summary>
public sealed class AcademyGetInfoResponseMessage : BaseMessage;

/// <summary>Fetches today's schedules.</summary>
public sealed class AcademyGetInfoNetworkTask : SessionTask<AcademyGetInfoRequest, AcademyGetInfoResponse>
{
    protected override AcademyGetInfoRequest BuildRequest() => new();

    protected override void Apply(AcademyGetInfoResponse answer) =>
        Account.AcademyInfo.Sync(answer.AcademyDB, answer.AcademyLocationDBs, true);

    protected override void Release() => UIManager.CanInputLayer[InputLayer.Login] = true;
}

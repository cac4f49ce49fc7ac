/*
 * Fetches the saved stage and keeps it in Account.ContentSaveInfo. Read turns the packet into the
 * answer that Apply and Done take, and Done passes on only the flag that tells whether the saved
 * data is valid.
 */
namespace Zorv.Network;

public sealed class ContentSaveGetResponseMessage(bool hasValidData) : NetworkResponseMessage
{
    public bool HasValidData { get; } = hasValidData;
}

/// <summary>Asks for the stage that was broken off.</summary>
public sealed class ContentSaveGetNetworkTask : SessionTask<ContentSaveGetRequest, ContentSaveGetResponse>
{
    protected override ContentSaveGetRequest BuildRequest() => new();

    /// <summary>Of what every answer carries, this one brings only the missions.</summary>
    protected override ContentSaveGetResponse Read(string packet)
    {
        // A packet that deserializes to null stops here with a FormatException, so neither the
        // missions below nor Apply has to handle a null answer.
        var answer = JsonService.DeserializePlainObject<ContentSaveGetResponse>(packet)
            ?? throw new FormatException("The answer holds no saved stage.");
        NetworkHost.SyncProgressMissions(answer.MissionProgressDBs, answer.EventMissionProgressDBDict, true);
        return answer;
    }

    /// <summary>
    /// The validity flag is stored beside the save.
    /// </summary>
    protected override void Apply(ContentSaveGetResponse answer) =>
        Account.ContentSaveInfo.SyncContentSaveData(answer.ContentSaveDB, answer.HasValidData, answer.EventContentChangeDB);

    protected override BaseMessage Done(ContentSaveGetResponse answer) => new ContentSaveGetResponseMessage(answer.HasValidData);

    protected override void Release() => UIManager.CanInputLayer[InputLayer.Login] = true;
}

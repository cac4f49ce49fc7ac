/*
 * Checks the cafe's tables against each other and against the character data. It reads the
 * dictionaries that LoadDataFromTables fills, so it has to run after loading. A visitor whose
 * character is missing or unfinished ends the check at once with false. Later findings about
 * furniture, trophies and templates are only written to the error log, and the result stays true.
 */
namespace Zorv.Data;

public partial class CafeData
{
    public override bool ValidateExcel()
    {
        foreach (var id in interactionTable.Keys)
        {
            // The character's row is needed for the next test, so a missing one ends the check
            // before its ProductionStep is read.
            if (!DataManager.Need<CharacterData>().TryGetCharacterData(id, out var character))
            {
                DataValidator.WriteErrorLog(
                    $"character data is empty {id} is under construction but registerd in CafeInteractionExcelTable");
                return false;
            }
            if (character.ProductionStep is not (ProductionStep.Release or ProductionStep.Complete))
            {
                DataValidator.WriteErrorLog($"character {id} is under construction but registerd in CafeInteractionExcelTable");
                return false;
            }
        }
        // Goes over the table's rows and not over interactionTable, because a dictionary has one
        // entry per key and can't show a repeated id. The same holds for the furniture below.
        DataValidator.ValidateUniqueIds(DataManager.GetTable<CafeInteractionExcelTable>().Rows().Select(row => row.CharacterId),
            _ => "CafeInteractionExcel.CharacterId");
        DataValidator.ValidateUniqueIds(DataManager.GetTable<FurnitureExcelTable>().Rows().Select(row => row.Id), _ => "FurnitureExcel.Id");
        foreach (var row in furnitureTable.Values)
        {
            // A group id of 0 or less counts as belonging to no set and isn't looked up.
            if (row.SetGroudpId > 0 && !groupTable.ContainsKey(row.SetGroudpId))
                DataValidator.WriteErrorLog($"존재하지 않는 가구 그룹 세트 참조 : 가구 Id ({row.Id}) / 그룹 Id ({row.SetGroudpId})");
            if (row is { FurnitureFunctionType: FurnitureFunctionType.EventCollection, EventCollectionId: 0 })
                DataValidator.WriteErrorLog($"이벤트 콜렉션 Id가 누락되었습니다 : 가구 Id ({row.Id})");
            if (row is { FurnitureFunctionType: FurnitureFunctionType.VideoPlay, FunctionParameterLength: < 2 })
                DataValidator.WriteErrorLog($"비디오 재생에 필요한 패러미터 수가 부족합니다 : 가구 Id ({row.Id}) / 등록된 패러미터 수 ({row.FunctionParameterLength})");
        }
        foreach (var (group, trophy) in trophyCollectionTable)
            foreach (var id in trophy.GetFurnitureIdArray())
                CheckFurniture(id, "트로피", $"트로피 GroupId ({group})");
        foreach (var (template, elements) in furnitureTemplateElementTable)
            foreach (var element in elements)
            {
                CheckFurniture(element.FurnitureId, "템플릿", $"템플릿 Id ({template})");
                // Reported per element: a missing template with three elements gives three
                // messages, each naming another piece of furniture.
                if (!furnitureTemplateTable.ContainsKey(template))
                    DataValidator.WriteErrorLog($"존재하지 않는 템플릿을 참조 : 가구 Id ({element.FurnitureId}) / 템플릿 Id ({template})");
            }
        return true;
    }

    /// <summary>
    /// The texts `user` and `where` only shape the message. Existence is tested first, since an
    /// unknown id has no row to take a ProductionStep from. The comparison relies on the order of
    /// the enum: Doing and whatever ranks below it count as unfinished, so a new step has to be
    /// placed with care.
    /// </summary>
    private void CheckFurniture(long id, string user, string where)
    {
        if (!furnitureTable.TryGetValue(id, out var row))
            DataValidator.WriteErrorLog($"존재하지 않는 가구를 {user}에서 참조 : 가구 Id ({id}) / {where}");
        else if (row.ProductionStep <= ProductionStep.Doing)
            DataValidator.WriteErrorLog($"실장 되지 않은 가구를 {user}에서 참조 : 가구 Id ({id}, ProductionStep : {row.ProductionStep}) / {where}");
    }
}

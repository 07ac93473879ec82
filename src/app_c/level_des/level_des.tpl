<div class="cover column center">
    <app_c-close-close on-tap="closePage"></app_c-close-close>
    <div class="pop" w-class="panel">
        <div w-class="sheet">
            <div scroll_path="y" w-class="list">
                <div class="column">
                    {{for row of it.levels}}
                    <app_c-level_des-des_item-des_item>{
                        "id": {{row.id}}, "nickname": {{row.nickname}}, "bulidCompletion": {{row.bulidCompletion}},
                        "achievement": {{row.achievement}}, "des": {{row.des}}
                    }</app_c-level_des-des_item-des_item>
                    {{end}}
                </div>
            </div>
        </div>
        <div w-class="ribbon"><span class="on_blue" w-class="title">等级说明</span></div>
    </div>
</div>

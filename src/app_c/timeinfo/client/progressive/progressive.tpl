<div scroll_path="y" w-class="list">
    <div w-class="items">
        {{for item of it.schedule}}
        <app_c-timeinfo-client-timeinfo_item-timeinfo_item w-did="{{item.id}}">{
            "imgname": {{item.imgname}}, "title": {{item.title}}, "content": {{item.content}},
            "timefirst": {{item.timefirst}}, "timeend": {{item.timeend}}
        }</app_c-timeinfo-client-timeinfo_item-timeinfo_item>
        {{end}}
    </div>
</div>

<div w-class="box" ev-ques="sendMsg">
    {{for i, entry of it.info}}
    <app_c-right_popbtn-right_popbtn w-did="{{entry.name}}" id="{{'btn_' + i}}" w-class="place">{
        "name": {{entry.name}}, "info": {{entry.img}}, "time": {{entry.time}}, "mostof": {{entry.mostof}},
        "showRightPopbtn": {{it.tipIndex === i}}, "mask": {{it.tipIndex >= 0 && it.tipIndex !== i}}
    }</app_c-right_popbtn-right_popbtn>
    {{end}}
</div>

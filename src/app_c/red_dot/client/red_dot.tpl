<div w-class="dot">
    {{if it.task}}
    <img src="tb_carry_out" w-class="mark seal" />
    {{else}}
    <img src="tb_prompt" w-class="mark call" />
    {{end}}
</div>
